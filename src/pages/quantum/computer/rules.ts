/*
 * Puts together the sections of the rules, each with a title, an icon and its lines. Only the two
 * durations in the section on burning come from the snapshot, by way of `quantumRuleDuration`; the
 * other lines are fixed text and stay the same whatever the snapshot says.
 */
import type { QuantumSnapshot } from '@/tamsel/api/energy/quantum'
import { HOUR_MS, MINUTE_MS } from './format'

/**
 * The largest unit has to come first, because the search stops at the first one that divides
 * evenly. With seconds in front, six hours would read as 21600 seconds.
 */
const UNITS = [
  [HOUR_MS, '小时'],
  [MINUTE_MS, '分钟'],
  [1000, '秒'],
] as const

/** In the largest unit that leaves no rest: "6 小时", "90 秒". */
export function quantumRuleDuration(value: number | null | undefined, fallback: number) {
  // Missing, zero and negative values take the fallback.
  const ms = Number(value) > 0 ? Number(value) : fallback
  // 5 400 000 ms leave a rest in hours but none in minutes, so they read as 90 minutes. 1500 ms
  // fit no unit and stay in milliseconds.
  const [unitMs, unit] = UNITS.find(([unitMs]) => ms % unitMs === 0) ?? [1, '毫秒']
  return `${ms / unitMs} ${unit}`
}

export function ruleSections({ burnMsPerBattery, boostTtlMs }: QuantumSnapshot) {
  const perBattery = quantumRuleDuration(burnMsPerBattery, MINUTE_MS)
  const validity = quantumRuleDuration(boostTtlMs, 6 * HOUR_MS)
  return [
    {
      title: '玩法说明',
      icon: 'rule-game.png',
      lines: [
        '每位用户拥有一台量子计算机，沿同一条等级路线成长，同一时间最多运行一个任务。',
        '计算任务消耗电池，完成后算力自动到账。',
        '燃烧电池可缩短任务的剩余时间，提升等级可提高计算效率。',
        '达到指定等级可享手续费减免和每日额度。',
      ],
    },
    {
      title: '计算规则',
      icon: 'rule-book.png',
      lines: [
        '任务创建时立即扣除所需电池，创建后不可取消或暂停。',
        '任务完成后算力自动发放，无需手动领取。',
        '当前任务始终只有一个；本轮结束后，可自动创建下一轮任务。',
        '基础转换比例固定为 10 电池 = 1 算力。',
      ],
    },
    {
      title: '燃烧加速',
      icon: 'rule-burn.png',
      lines: [
        `每燃烧 1 个电池可获得 ${perBattery}加速时长，每批时长在 ${validity}内有效。`,
        '加速时长可跨任务使用，先获得的先消耗。',
        '加速只缩短当前任务，对已完成的任务无效。',
      ],
    },
    {
      title: '手续费减免',
      icon: 'rule-fee.png',
      lines: [
        '手续费减免比例以当前生效的等级为准。',
        'Lv.6 及以上等级另享每日等级减免额度。',
        '参与游戏可按 1:1 增加减免额度，增加后不可撤销。',
        '各项减免可叠加使用，最终以系统结算为准。',
      ],
    },
    {
      title: '其他说明',
      icon: 'rule-other.png',
      lines: [
        'V8、V9、V10 为限时状态，按等级优先级替换当前生效的状态。',
        '限时状态到期，不影响正在进行的任务。',
        '记录保留 90 天，可在“记录明细”中查看。',
        '本玩法的最终解释权归平台所有。',
      ],
    },
  ]
}
