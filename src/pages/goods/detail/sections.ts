/** The tabs of the goods pages' navigation bar, each with the class that marks its section. */
export const SECTIONS = [
  { value: 'goods', label: '商品', mark: 'detail-swiper-selector' },
  { value: 'detail', label: '详情', mark: 'detail-content-selector' },
  { value: 'comment', label: '评价', mark: 'detail-comment-selector' },
] as const

export type Section = (typeof SECTIONS)[number]

/** The tabs and the bar's ground fade in with the scroll, and are whole once the bar's own height has passed. */
export const tabOpacity = (scrollTop: number, navbar: number) =>
  scrollTop > navbar ? 1 : Math.min(1, Math.max(0, scrollTop / 100))

/** The last section that has come up to the bar. `distance` is how far below it a section still is, in px. */
export const sectionAtBar = (distance: (section: Section) => number | undefined) =>
  SECTIONS.filter(section => (distance(section) ?? 1) <= 0).at(-1) ?? SECTIONS[0]
