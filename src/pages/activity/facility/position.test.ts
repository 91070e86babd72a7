import { expect, test } from 'vitest'
import { facilityDistributionIcon, positionOf } from './position'

const OFF = { configured: false, subsidyRate: 0.5 }
const NEXT = { identityName: '顶级合伙人' }

test.each([
  [NEXT, [{ currentIdentityRate: { subsidyRate: 0.0525 }, nextIdentityRate: { subsidyRate: 0.58 } }], '5.25%', '58%'],
  [null, [{ currentIdentityRate: { subsidyRate: 0.29 }, nextIdentityRate: { subsidyRate: 0.58 } }], '29%', '0%'],
  [
    NEXT,
    [
      { currentIdentityRate: OFF, nextIdentityRate: OFF },
      { currentIdentityRate: OFF, nextIdentityRate: { subsidyRate: '0.02' } },
    ],
    '0%',
    '2%',
  ],
  [NEXT, [], '0%', '0%'],
])('subsidies, case %#', (nextIdentity, subsidyScenes, subsidy, nextSubsidy) =>
  expect(positionOf({ nextIdentity, subsidyScenes })).toMatchObject({ subsidy, nextSubsidy }),
)

test.each([
  [{ currentIdentity: { identityName: '合伙人' }, nextIdentity: NEXT }, '下一职位:顶级合伙人'],
  [{ currentIdentity: NEXT, nextIdentity: null }, '已达最高职位'],
  [undefined, '下一职位:--'],
])('%j is headed "%s"', (challenge, heading) => expect(positionOf(challenge).heading).toBe(heading))

test('two conditions are shown, and one that asks for nothing is never met', () => {
  const small = { conditionId: 1, facilityTypeCode: 'SMALL_COMPUTE_CENTER', facilityTypeName: '小型算力中心' }
  const conditions = [
    { ...small, metricScope: 'direct_child', actualCount: 5, requiredCount: 5 },
    { conditionId: 2, facilityTypeCode: '', actualCount: 3, requiredCount: 0 },
    small,
  ]
  expect(positionOf({ nextRule: { conditions } }).conditions).toMatchObject([
    { label: '管理小型算力中心', progress: 100, isSatisfied: true },
    { label: '负责算力中心', progress: 0, isSatisfied: false },
  ])
})

test('centres that are only managed unlock their card', () => {
  const facilityDistributions = [{ facilityTypeCode: 'X', selfActiveCount: -1, directChildManagedActiveCount: 2 }]
  expect(positionOf({ facilityDistributions }).distribution).toMatchObject([{ own: 0, count: 2, isLocked: false }])
})

test.each([
  ['COMPUTE_HOST', true, 'host-active'],
  ['COMPUTE_HOST', false, 'host-locked'],
  ['MEDIUM_UNIT', true, 'medium-center'],
  ['MEDIUM_UNIT', false, 'medium-locked-main'],
  ['SATELLITE', true, 'locked-center'],
])('%s, lit: %s, is drawn as %s', (facilityTypeCode, isLit, file) =>
  expect(facilityDistributionIcon({ facilityTypeCode }, isLit)).toContain(`/${file}.png`),
)
