import type { CollectorMembership } from '@/tamsel/api/energy/collector'
import { exitCountdownText, formatCollectorTime } from './texts'
import { resolveCollectorTheme } from './theme'

export type MembershipView = ReturnType<typeof describeMembership>

/** The words of the membership page in each of its three states. */
export function describeMembership(membership: CollectorMembership, secondsLeft: number | undefined) {
  const theme = resolveCollectorTheme(membership)
  if (membership.status === 'ACTIVE') {
    return {
      state: 'active',
      theme,
      tag: '权益生效中',
      identity: `您已经成为${theme.name}，享受专属算力补贴与生态权益`,
      timeLabel: '释放剩余时间',
      time: membership.redeemable ? '已可申请退出' : exitCountdownText(secondsLeft),
      rightsNote: '优惠额度内按规则享受转赠权益，超额部分单独计费。',
      release: undefined,
      warnings: ['取回封存算力后，将取消当前收藏家身份与对应权益', '申请后进入解冻流程，完成后返还可用余额'],
    } as const
  }
  if (membership.status === 'UNSTAKING') {
    const time = formatCollectorTime(membership.scheduledReleaseTime)
    return {
      state: 'releasing',
      theme,
      tag: '算力解冻中',
      identity: '身份权益已停止，冻结算力正在解冻中',
      timeLabel: '预计到账时间',
      time,
      rightsNote: '解冻中的算力暂不可消费，完成后自动返回可用余额。',
      release: {
        title: '退出已申请 · 算力解冻中',
        time: `预计到账：${time}`,
        note: '请以实际到账记录为准，可刷新查看处理结果。',
      },
      warnings: ['身份权益已停止，解冻中的算力暂不可使用', '解冻完成后自动返回可用算力'],
    } as const
  }
  const time = formatCollectorTime(membership.releaseTime)
  return {
    state: 'exited',
    theme,
    tag: '已退出',
    identity: '当前身份已退出，可重新参与收藏家',
    timeLabel: '解冻到账时间',
    time,
    rightsNote: '再次参与后，可重新享有对应收藏家权益。',
    release: { title: '已退出收藏家', time: `到账时间：${time}`, note: '封存算力已完成解冻，身份权益已停止。' },
    warnings: ['重新参与收藏家，需满足对应冻结条件', '当日已用优惠额度不会因重新参与而刷新'],
  } as const
}
