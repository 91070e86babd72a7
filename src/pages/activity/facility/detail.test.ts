import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { facilityPicture, facilityRows } from './detail'
import { useFacilityDetail } from './use-facility-detail'

const backend = useStandIn()

const OUTPUT = { totalOutput: '1250.1234567', dailyEstimatedOutput: 15 }
const CANDIDATE = { ...OUTPUT, ruleVersionId: 1, canActivate: false, activationAction: 'ACTIVATE' } as const

// A known code beats the name. When the name matches both room and host, host wins, and when
// nothing matches the medium picture is shown.
test.each([
  ['compute_room', '巨型算力中心', 'room-active'],
  ['COMPUTE_X', '巨型算力中心', 'giant-active'],
  ['', '机房主机', 'host-active'],
  ['COMPUTE_X', '卫星', 'medium-active-main'],
])('%s named %s shows %s', (code, name, file) => expect(facilityPicture(code, name)).toContain(`/${file}.png`))

// The lists are passed in reverse to show that the order of the rows does not depend on the order
// of the fields.
test('rows go from running to offered, and only a running one has yielded', () => {
  const rows = facilityRows({
    activationCandidates: [CANDIDATE],
    activatingOrders: [{ ...OUTPUT, activationOrderId: 1, activationStatus: 'posting' as never }],
    runningFacilities: [{ ...OUTPUT, facilityId: 1, receivedOutput: '30', remainingOutput: '1220' }],
  })
  expect(rows.map(({ status, button, metrics }) => [status, button, metrics[1]?.value, metrics[2]?.value])).toEqual([
    ['运行中', undefined, '30', '1,220'],
    ['激活中', '激活中', '0', '1,250.123456'],
    ['暂不可激活', '激活', '0', '1,250.123456'],
  ])
})

// The last candidate may be activated, but its facility type has not been loaded, so it is turned
// away as well.
test.each([
  [CANDIDATE, '请先完成激活条件'],
  [{ ...CANDIDATE, activationAction: 'WAIT_AUTO_ACTIVATION' }, '条件已完成，请等待系统自动激活'],
  [{ ...CANDIDATE, canActivate: true }, '设施类型尚未加载'],
] as const)('a button that cannot activate says why, case %#', async (candidate, text) => {
  await backend.signIn()
  const { activateFacilityCandidate } = inPage(useFacilityDetail).result
  await backend.settled()
  await activateFacilityCandidate(candidate)
  expect(backend.toast()).toBe(text)
  expect(await backend.calls('/energy/facility/activate')).toEqual([])
})
