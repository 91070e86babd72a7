import { afterNextPaint } from '@/kit/app'

type Updater = typeof import('@/tamsel/platform/update/runtime')

let isFirstPage = true

const withUpdater = (check: (updater: Updater) => unknown) =>
  void afterNextPaint()
    .then(() => import('@/tamsel/platform/update/runtime'))
    .then(check, error => console.error('[WGT Update]', error))

export const checkUpdateInForeground = () => withUpdater(updater => updater.checkUpdate(true, true))

export function checkUpdateAsPageShows() {
  const isLaunch = isFirstPage
  isFirstPage = false
  withUpdater(updater => {
    // The launch is an arrival in the foreground too: only that check gets past a run that the last life left unfinished.
    // The page's own then joins it.
    if (isLaunch) void updater.checkUpdate(true, true)
    return updater.checkUpdateOnPageShow()
  })
}
