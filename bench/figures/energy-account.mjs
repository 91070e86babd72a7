import { medians, ms } from '../measures.mjs'

async function visitAccount(phone) {
  const button = name => phone.page.getByRole('button', { name })
  await phone.open('/pages/activity/compute-account', 'UID：10001')
  await phone.rest()
  const posters = await phone.tapTo(button('领取专属海报'), '左右滑动切换样式')
  await button('关闭邀请海报').click()
  const team = await phone.answerTo('/member/fans/team-page', '周小满', () => button('管理局').click())
  return { posters, team }
}

export default async function energyAccount({ visit }) {
  const { posters, team } = await medians(() => visit({ signedIn: true }, visitAccount))
  return {
    'Invite posters, tap to drawn preview': { measured: ms(posters), aim: '500 ms' },
    'Team page, answer to drawn list': { measured: ms(team), aim: '500 ms' },
  }
}
