/*
 * Stores a member's comment on one line of a received order among the product's comments, then
 * marks the line, and the order once all its lines are done. The line and the order are the stored
 * objects themselves, so the marks set here are what later requests see.
 */
import type { OrderItemCommentDraft } from '@/tamsel/api/trade/order'
import { type Call, defineArea, refuse } from '../core/area'
import { nextId } from '../core/world'
import { comments } from '../product/comment'
import { orderLineOf } from './history'
import { ORDER_STATUS } from './lifecycle'

export default defineArea({
  operations: {
    'POST /trade/order/item-comment/create'({ world, member, body }: Call<OrderItemCommentDraft>) {
      // Searches the member's own orders, so another member's line is refused as not found.
      const { order, line } = orderLineOf(world, member, body.orderItemId)
      const { record } = order
      if (record.status !== ORDER_STATUS.RECEIVED) refuse(1011000019, '确认收货后才能评价')
      if (line.commentStatus) refuse(1011000020, '该商品已评价')

      const id = nextId(world)
      // The two scores become one average, rounded to a whole number: 4 and 5 give 4.5, stored as
      // 5.
      comments(world).push({
        id,
        spuId: Number(line.spuId),
        userNickname: body.anonymous ? '匿名用户' : member.user.nickname,
        userAvatar: body.anonymous ? '' : member.user.avatar,
        scores: Math.round((body.descriptionScores + body.benefitScores) / 2),
        content: body.content,
        picUrls: body.picUrls,
        createTime: world.now(),
        replyTime: null,
        replyContent: '',
      })
      // Must be set before the next line, which looks at every line including this one.
      line.commentStatus = true
      record.commentStatus = record.items.every(({ commentStatus }) => commentStatus)
      return id
    },
  },
})
