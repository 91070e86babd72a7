/*
 * Serves the two sides of an invitation: whoever opens a link learns who sent it, and a member
 * gets posters that carry their own invite code. The posters come from one fixed table, whose keys
 * name the picture files and whose order gives the ids.
 */
import type { PosterEntry } from '@/tamsel/api/member/invite'
import { defineArea, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'
import { memberWithInviteCode } from './lineage'

const POSTERS = { gift: '好礼相送', energy: '算力同行', life: '品质生活' }

export default defineArea({
  operations: {
    'GET /member/user/invite-info'({ world, query }) {
      const inviter = memberWithInviteCode(world, query.inviteCode)
      // Only these four fields leave the member's record.
      const { id, nickname, avatar, userInviteCode } = inviter?.user ?? refuse(1004003011, '邀请码不存在')
      return { uid: id, nickname, avatar, userInviteCode }
    },

    'GET /member/invite/poster-config': ({ member }): PosterEntry[] =>
      Object.entries(POSTERS).map(([file, posterName], index) => ({
        posterId: index + 1,
        posterName,
        posterThumb: `https://${PICTURE_HOST}/invite/poster-${file}.webp`,
        posterUrl: `https://${PICTURE_HOST}/invite/poster-${file}.webp`,
        inviteUrl: `https://h5.voltara.example/pages/public/invite?inviteCode=${member.user.userInviteCode}`,
      })),
  },
})
