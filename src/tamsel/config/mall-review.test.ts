import { expect, test } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { refreshReviewMode } from './mall-review'

const backend = useStandIn()
const phone = useSimulatedPhone()
const CHECK = '/member/config/review/ios/check'

test.each([{ status: 0 }, { answer: { code: 500, msg: '系统异常' } }])(
  'a check that meets %j keeps the flag and says nothing',
  async fault => {
    phone.set('os', 'ios')
    await backend.fail(CHECK, { answer: { code: 0, data: true } })
    await refreshReviewMode()
    await backend.fail(CHECK, { ...fault, times: 9 })

    expect(await refreshReviewMode()).toBe(true)
    expect(backend.toast()).toBeUndefined()
  },
)
