import { medians, ms } from '../measures.mjs'

const MEMBER_WITHOUT_ORDERS = 10003
const ORDERS = 200
const WATCH_MS = 5000

async function watchOrders(phone) {
  const watch = async () => {
    await phone.rest()
    return phone.scriptTime(() => phone.page.waitForTimeout(WATCH_MS))
  }
  await phone.control('sendPowerCards', { memberId: MEMBER_WITHOUT_ORDERS, orders: ORDERS })
  await phone.open('/pages/activity/orders', { selector: `article:nth-of-type(${ORDERS})` })
  const shown = await watch()
  // Nothing on this page opens another. Leaving the app hides it just as a page on top does.
  await phone.page.evaluate(() => window.simulatedPhone.leaveApp())
  return { shown, covered: await watch() }
}

export default async function powerCards({ visit }) {
  const { shown, covered } = await medians(() =>
    visit({ signedIn: true, memberId: MEMBER_WITHOUT_ORDERS }, watchOrders),
  )
  return {
    'script in 5 s on 200 card orders': {
      measured: `${ms(shown)} (${((100 * shown) / WATCH_MS).toFixed(1)} %)`,
      aim: '5 %',
    },
    'the same, hidden': { measured: ms(covered), aim: '0 ms' },
  }
}
