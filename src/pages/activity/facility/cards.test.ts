/*
 * Covers the facility cards from the record to the tap. The first cases tell which kind a record
 * belongs to and how home, rule and own list are merged into a card. The later ones feed such
 * cards, with videos and accounts, to activationStep and compare the step it picks. Swipes and the
 * data sent along with a video ad are checked at the end.
 */
import { describe, expect, test } from 'vitest'
import type { EnergyAssetAccount } from '@/tamsel/api/energy/asset'
import { activationStep, COLLECTION_PAGE, ELECTRICITY_PAGE } from './activation'
import {
  activatedText,
  type FacilityCard,
  facilityMaxActiveCount,
  mergeHome,
  mergeRule,
  platformCards,
  videoProgressOf,
} from './cards'
import { facilityKindOf } from './kinds'
import { swipeDirection } from './use-stepping'
import { buildFacilityAdScene } from './video'

/**
 * platformCards builds new cards at each call, so a test may change its card without touching the
 * next one. Passing false keeps the video card HOST in the list.
 */
const cardOf = (kind: FacilityCard['kind'], fields: Partial<FacilityCard> = {}) =>
  ({ ...platformCards(false).find(card => card.kind === kind), ...fields }) as FacilityCard

// A known word in the name beats the code, and a blank name is passed over. GHOST contains HOST
// and must still stay a kind of its own.
test.each([
  [{ facilityTypeName: '算力主机', facilityTypeCode: 'COMPUTE_ROOM' }, 'HOST'],
  [{ facilityTypeName: ' ', typeName: '小型机房' }, 'ROOM'],
  [{ typeCode: ' giant_unit ' }, 'GIANT'],
  [{ facilityTypeCode: 'SMALL_MACHINE' }, 'HOST'],
  [{ facilityTypeCode: 'GHOST', name: '卫星' }, 'GHOST'],
  [{ name: '卫星' }, '卫星'],
])('%o is of the kind %s', (record, kind) => expect(facilityKindOf(record)).toBe(kind))

// The field is chosen by presence and only then read: 'abc' hides the 2 behind it, is no number,
// and leaves the usual 6. A negative limit becomes 0.
test.each([
  [{}, 6],
  [{ activationLimit: 'abc' as never, maxActivateCount: 2 }, 6],
  [{ maximumActivationCount: 4 }, 4],
  [{ maxActiveCount: -1 }, 0],
])('with %o a member may run %i small centres', (record, most) =>
  expect(facilityMaxActiveCount(cardOf('SMALL'), record)).toBe(most),
)

test('the home tells how many run, and does not rename the card', () => {
  const card = cardOf('SMALL', { activeCount: 2 })
  mergeHome(card, { name: '别名', maxActiveCount: 5, locked: false })
  expect([card.name, activatedText(card), card.locked]).toEqual(['小型算力中心', '2/5', false])
  // A record without a limit keeps the 5 from before, while its count may lower the 2 to 1.
  mergeHome(card, { activeCount: 1 })
  expect(activatedText(card)).toBe('1/5')
})

// 'n/a' counts as given: it reads as zero and keeps the member's own 2.50 out. That figure steps
// in when the rule has no output or there is no rule.
test.each([
  [{ perSettlementOutput: 1e-7, totalComputingCapacity: '1250.1234567' }, '0.000000', '1,250.123456'],
  [{ perSettlementOutput: 'n/a', totalComputingCapacity: 'n/a' }, '0.000000', '0'],
  [{}, '2.5', '--'],
  [undefined, '2.5', '--'],
])('the rule %o reads %s and %s', (rule, single, total) => {
  const card = cardOf('SMALL')
  mergeRule(card, rule, { perSettlementOutput: '2.50' })
  expect(card).toMatchObject({ single, total })
})

// The invitation's 9 must not be taken for videos, and a condition group without items must not
// break the search.
test('the videos are found among all conditions, and are ten unless said', () => {
  const activationConditions = [
    { items: [{ conditionType: 'INVITE', currentValue: 9 }] },
    {},
    { items: [{ conditionType: 'METRIC', metricCode: 'INCENTIVE_VIDEO_WATCH', currentValue: 3 }] },
  ]
  expect(videoProgressOf({ activationConditions })).toEqual({ watched: 3, required: 10 })
  expect(videoProgressOf({})).toBeUndefined()
})

describe('a tap on the stage', () => {
  const OFFERED = { facilityTypeCode: 'CODE', activationMode: 'ASSET_INPUT', inputAmount: '1,000', maxActiveCount: 3 }
  // The power balance lies just under 1,000 and would pass if it were rounded to a plain number.
  // The compute account has exactly enough, but in availableAmount, which goes before balance and
  // totalAmount.
  const accounts: EnergyAssetAccount[] = [
    { type: 'power_card', balance: '999.999999999999999999' },
    { assetType: 'COMPUTE', availableAmount: '1,000', balance: '0', totalAmount: '5,000' },
  ]
  const acquire = (page: string) => ({ to: 'acquire', page })
  const tell = (text: string) => ({ to: 'tell', text })

  // Each row lays its fields over OFFERED, which asks for 1,000. With inputAssetType 'electricity'
  // the power account is weighed, but the page still follows the card's activationType. A
  // maxActiveCount of 0 counts as 1, so one running facility is full.
  test.each<[FacilityCard['kind'], Partial<FacilityCard>, object]>([
    ['MEDIUM', {}, { to: 'seal' }],
    ['MEDIUM', { activeCount: 3 }, { to: 'nothing' }],
    ['MEDIUM', { activeCount: 1, maxActiveCount: 0 }, { to: 'nothing' }],
    ['MEDIUM', { inputAmount: '1000.01' }, acquire(COLLECTION_PAGE)],
    ['MEDIUM', { inputAssetType: 'electricity' }, acquire(COLLECTION_PAGE)],
    ['MEDIUM', { inputAmount: 0, activationAction: 'ACQUIRE_INPUT_ASSET' }, acquire(COLLECTION_PAGE)],
    ['MEDIUM', { activationAction: 'UNAVAILABLE' }, tell('当前暂不可激活')],
    ['MEDIUM', { activationAction: 'COMPLETE_CONDITIONS', unavailableReasonMessage: '先建机房' }, tell('先建机房')],
    ['MEDIUM', { activationMode: 'CONDITION' }, tell('请先完成设施激活条件')],
    ['ROOM', {}, acquire(ELECTRICITY_PAGE)],
    ['ROOM', { inputAmount: 999 }, { to: 'activate' }],
    ['ROOM', { inputAmount: 999, facilityTypeCode: undefined }, acquire(ELECTRICITY_PAGE)],
    ['HOST', {}, { to: 'nothing' }],
    ['HOST', { activationAction: 'REALNAME_REQUIRED' }, { to: 'check' }],
    ['HOST', { activationAction: 'REALNAME_REQUIRED', activeCount: 1 }, { to: 'nothing' }],
  ])('%s with %o', (kind, fields, step) => {
    // With 3 of 10 videos watched, HOST can reach the check only through its activationAction.
    const videos = { watched: 3, required: 10 }
    expect(activationStep(cardOf(kind, { ...OFFERED, ...fields }), { videos, accounts })).toEqual(step)
  })

  test('the last video that is asked for earns the host', () => {
    const steps = [9, 10].map(watched =>
      activationStep(cardOf('HOST'), { videos: { watched, required: 10 }, accounts }),
    )
    expect(steps).toEqual([{ to: 'nothing' }, { to: 'check' }])
  })
})

// From 100, an end at 65 is 35 px away and counts for nothing, while 64 is 36 px away and gives 1;
// to the right the same distance gives -1.
test('a swipe counts from 36 px', () =>
  expect([65, 64, 135, 136].map(endX => swipeDirection(100, endX))).toEqual([undefined, 1, undefined, -1]))

// Blanks around the code are trimmed and a missing code leaves extJson out, but a code in lower
// case throws.
test('only a well-formed code goes into a video', () => {
  expect(buildFacilityAdScene(' COMPUTE_HOST ').extJson).toEqual({ v: 1, facilityTypeCode: 'COMPUTE_HOST' })
  expect(buildFacilityAdScene(null)).not.toHaveProperty('extJson')
  expect(() => buildFacilityAdScene('compute_host')).toThrow('主机标识无效')
})
