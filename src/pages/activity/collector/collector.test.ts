import { describe, expect, test } from 'vitest'
import { availableBalanceOf, planJoin, relateCollectorLevel, subtractDecimalStrings } from './levels'
import { describeMembership } from './membership'
import { collectorContactOf, formatPlazaAmount, isOwnPlazaEntry } from './plaza'
import { collectorRate, exitCountdownText, formatCollectorTime } from './texts'
import { resolveCollectorTheme } from './theme'

const level = (levelCode: string) => ({
  id: 1,
  levelCode,
  requiredPledgeAmount: '3000.5',
  theme: resolveCollectorTheme({ levelCode }),
})

describe('levels', () => {
  test.each([
    ['lv_2', '藏家', 'purple', '高级收藏家'],
    ['X', '顶级VIP', 'gold', '顶级收藏家'],
    [1, '高级', 'purple', '高级收藏家'],
    ['level-1', '', 'blue', '普通收藏家'],
    [7, '', 'blue', '收藏家'],
    ['L13', '元老', 'blue', '元老'],
  ])('the code %s with the name "%s" is %s', (levelCode, levelName, key, name) => {
    expect(resolveCollectorTheme({ levelCode, levelName })).toMatchObject({ key, name })
  })

  test.each([
    [{ status: 'ACTIVE' }, ['lower', 'current', 'upgrade', 'upgrade']],
    [{ status: 'ACTIVE', upgradeAllowed: false }, ['lower', 'current', 'blocked', 'blocked']],
    [{ status: 'UNSTAKING' }, ['pending', 'pending', 'pending', 'pending']],
    [{ status: 'EXITED' }, ['open', 'open', 'open', 'open']],
  ])('a holder of the second level who is %j', (state, relations) => {
    const levels = ['L1', 'HIGH', 'L3', 'X'].map(level)
    expect(levels.map(each => relateCollectorLevel({ ...state, levelCode: 'L2' }, each))).toEqual(relations)
  })

  test.each([
    ['1000.5', '200.25', '800.25'],
    ['5', '7.5', '0'],
    ['10.000', null, '10'],
    ['1,000', '1', undefined],
  ])('%s less %s is %s', (a, b, difference) => {
    expect(subtractDecimalStrings(a, b)).toBe(difference)
  })

  test.each([
    ['2000.5', true],
    ['2000.49', false],
    ['-1', false],
    [undefined, false],
  ])('a balance of %s pays the upgrade: %s', (balance, isAffordable) => {
    const membership = { status: 'ACTIVE', levelCode: 'L1', pledgedAmount: '1000' }
    expect(planJoin(level('L2'), membership, balance)).toMatchObject({ toFreeze: '2000.5', isAffordable })
  })

  test('frozen compute pays for none', () => {
    const accounts = [
      { assetType: 'COMPUTE', balanceBucket: 'FROZEN', balance: 900 },
      { assetType: 'COMPUTE', balanceBucket: 'AVAILABLE', balance: 20 },
    ]
    expect(availableBalanceOf(accounts)).toBe(20)
  })
})

describe('texts', () => {
  const instant = new Date(2025, 2, 7, 9, 5, 1).getTime()

  test.each([
    [[2025, 3, 7, 9, 5, 30], '2025-03-07 09:05'],
    [[2025, 3, 7], '2025-03-07 00:00'],
    [instant, '2025-03-07 09:05:01'],
    [` ${instant / 1000} `, '2025-03-07 09:05:01'],
    ['2024-01-02T03:04:05.123Z', '2024-01-02 03:04:05'],
    [0, '等待处理'],
    [1e18, '等待处理'],
  ])('the time %j reads %s', (value, text) => expect(formatCollectorTime(value)).toBe(text))

  test.each([
    [undefined, '等待服务端确认'],
    [0, '正在确认退出资格'],
    [90_061, '1天 1时 1分 1秒'],
  ])('%s seconds of lock read %s', (seconds, text) => expect(exitCountdownText(seconds)).toBe(text))

  test.each([
    ['UNSTAKING', '2026-03-02 08:00:00'],
    ['EXITED', '2026-03-01 08:00:00'],
  ])('the compute of a member who is %s comes back at %s', (status, time) => {
    const times = { scheduledReleaseTime: '2026-03-02T08:00:00', releaseTime: '2026-03-01T08:00:00' }
    expect(describeMembership({ status, ...times }, undefined).time).toBe(time)
  })

  test('rates are exact', () => expect([0.29, null].map(collectorRate)).toEqual(['29%', '--']))
})

describe('the plaza', () => {
  test.each([
    [25_000, 2, '2.5万'],
    [25_000, 0, '2万'],
    [9999.9, 0, '9,999'],
    ['1,234.56789', 2, '1,234.56'],
    ['many', 2, '0'],
  ])('%s with %i digits reads %s', (value, digits, text) => expect(formatPlazaAmount(value, digits)).toBe(text))

  test('a blank account gives way to that of the member record', () => {
    const entry = { wechat: ' ', member: { wechatAccount: ' lin_88 ' }, user: { qq: '1' } }
    expect([collectorContactOf(entry, 'wechat'), collectorContactOf(entry, 'qq')]).toEqual(['lin_88', ''])
  })

  test.each([
    [{ userId: '7' }, { id: 7 }, true],
    [{ self: true }, undefined, true],
    [{ userId: 8 }, { id: 7 }, false],
    [{}, {}, false],
  ])('%j is the entry of %j: %s', (entry, me, isOwn) => expect(isOwnPlazaEntry(entry, me)).toBe(isOwn))
})
