import type { GoodsBlockSettings } from '../s-block/settings'

/** What a block's settings mean for each of its `s-goods-column`s. */
export const cardLook = ({ fields, badge, borderRadiusTop, borderRadiusBottom }: GoodsBlockSettings) => ({
  goodsFields: fields,
  tagStyle: badge,
  titleColor: fields?.name?.color,
  subTitleColor: fields?.introduction?.color,
  topRadius: borderRadiusTop,
  bottomRadius: borderRadiusBottom,
})
