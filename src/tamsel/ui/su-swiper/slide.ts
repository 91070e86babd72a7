/** One picture or video of a carousel. `src` and `poster` are stored references. */
export interface Slide {
  src: string
  type?: 'image' | 'video'
  poster?: string
  /** What it shows, for screen readers. */
  title?: string
}
