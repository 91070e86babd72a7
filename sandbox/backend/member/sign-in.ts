// The daily sign-in. Its records are the book's own rows of points.
import type { SignInSummary } from '@/tamsel/api/member/signin'
import { credit, ledgerOf } from '../assets/book'
import { daysAgo } from '../assets/period'
import type { Member } from '../core/accounts'
import { defineArea, refuse } from '../core/area'
import type { World } from '../core/world'

const SIGN_IN = { bizType: 'SIGN_IN', name: '每日签到' }
const POINTS = [5, 10, 15, 20, 25, 30, 60]
/** Given on the last day of the table, after which the rewards begin again. */
const FULL_RUN_EXPERIENCE = 20

function summaryOf(world: World, member: Member): SignInSummary {
  const days = ledgerOf(world, member, 'point')
    .filter(({ bizType }) => bizType === SIGN_IN.bizType)
    .map(({ time }) => daysAgo(time, world.now()))
  const todaySignIn = days.includes(0)
  // A run that reaches yesterday is unbroken until today is over.
  const latest = todaySignIn ? 0 : 1
  let continuousDay = 0
  while (days.includes(latest + continuousDay)) continuousDay++
  return { continuousDay, totalDay: days.length, todaySignIn }
}

export default defineArea({
  operations: {
    'GET /member/sign-in/config/list': () => POINTS.map((point, index) => ({ day: index + 1, point })),

    'GET /member/sign-in/record/get-summary': ({ world, member }) => summaryOf(world, member),

    'POST /member/sign-in/record/create'({ world, member }) {
      const { continuousDay, todaySignIn } = summaryOf(world, member)
      if (todaySignIn) refuse(1004010000, '今日已签到，请勿重复签到')
      const day = continuousDay + 1
      const point = POINTS[continuousDay % POINTS.length]
      credit(world, member, { point }, { ...SIGN_IN, remark: `连续第 ${day} 天` })
      return { day, point, experience: day % POINTS.length === 0 ? FULL_RUN_EXPERIENCE : 0 }
    },
  },
})
