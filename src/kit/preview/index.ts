import { currentPage } from '../pages'

/** Shows pictures full screen over the current page, to swipe and pinch. `current` is an index or one of `urls`. */
export function previewImage({ urls, current = 0 }: { urls: string[]; current?: number | string }) {
  const page = currentPage()
  const start = typeof current === 'number' ? current : urls.indexOf(current)
  if (page && urls.length > 0) page.preview = { urls, start: start in urls ? start : 0 }
}
