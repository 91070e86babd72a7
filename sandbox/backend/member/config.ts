import type { MemberConfig } from '@/tamsel/api/member/config'
import kefu from '../../data/kefu.json' with { type: 'json' }
import { defineArea } from '../core/area'
import { worldState } from '../core/world'

const storeReview = worldState(() => ({ on: false }))

export default defineArea({
  operations: {
    'GET /member/config/get': (): MemberConfig => kefu.config,

    'GET /member/config/review/ios/check': ({ world }) => storeReview(world).on,
  },

  controls: {
    /** Puts the iOS build under store review, or with `{ on: false }` releases it. */
    setReviewMode(world, { on = true }: { on?: boolean }) {
      storeReview(world).on = on
    },
  },
})
