import { medians, ms } from '../measures.mjs'

const WATCHED_MS = 5000

const share = time => `${((time / WATCHED_MS) * 100).toFixed(1)} % (${ms(time)})`

async function visitCentre(phone) {
  const { page } = phone
  const watch = () => phone.scriptTime(() => page.waitForTimeout(WATCHED_MS))
  const tab = name => page.getByRole('tab', { name })

  await phone.open('/pages/activity/fun-game', '热门游戏')
  await phone.rest()
  const tabChange = await phone.tapTo(tab('智算中心'), { selector: '[role=tab]:nth-child(2)[aria-selected=true]' })
  await page.waitForSelector('.facility-stage .sprite-sheet')
  await phone.rest()
  const shown = await watch()
  const pageChange = await phone.tapTo(page.getByRole('button', { name: '算力生态' }), '减产规则')
  await phone.rest()
  return { tabChange, pageChange, shown, covered: await watch() }
}

export default async function computeCentre({ visit }) {
  const { tabChange, pageChange, shown, covered } = await medians(() => visit({ signedIn: true }, visitCentre))
  return {
    'tab change to the compute centre': { measured: ms(tabChange), aim: `a page change from it: ${ms(pageChange)}` },
    'scripts on the lit stage': { measured: share(shown), aim: '5 %' },
    'scripts on the covered stage': { measured: share(covered), aim: '0' },
  }
}
