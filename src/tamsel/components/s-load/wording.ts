/** How a page words and places the states of a load. A slot of the same name replaces a state altogether. */
export interface LoadWording {
  /** A line with a spinner, in place of the grey shapes. */
  loading?: string
  /** The heading over the retry; "加载失败" when absent. */
  failed?: string
  signedOut?: string
  /** The picture for "nothing there" and for a visitor, as `s-empty` takes it. */
  icon?: string
  /** In units, 750 to the screen's width. */
  paddingTop?: number
  /** Inside a card or a sheet: no picture, and a small button. */
  compact?: boolean
}
