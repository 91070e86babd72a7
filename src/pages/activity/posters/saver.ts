/*
 * Carries out the saving of posters and the copying of the invite link, one piece of work at a
 * time, and ends both when the page closes. A save checks the address, takes the steps of the
 * platform through the adapter and removes the temporary file. Failures leave as coded errors, and
 * after `dispose` they all bear the code that the reports keep silent about.
 */
import { httpsUrlOrEmpty, inviteUrlOrEmpty } from '@/biz/invite/poster-config'
import { singleFlight } from '@/tamsel/helper/async'
import { unique } from '@/tamsel/helper/list'
import type { PlatformKind } from '@/tamsel/platform/name'
import type { PosterAdapter } from './adapter'
import { codedError, type PosterErrorCode } from './errors'

/** One piece of work at a time, until `dispose`: from then on every failure has this code, and nothing starts. */
function disposableFlight(code: PosterErrorCode) {
  let isDisposed = false

  function refuseIfDisposed() {
    if (isDisposed) throw codedError(code, '页面已关闭')
  }

  const run = singleFlight(async (work: () => Promise<void>) => {
    refuseIfDisposed()
    await work().catch(error => {
      // Closing the page makes running work fail in its own way, for instance as a failed
      // download. This replaces that error with the disposed one, so no toast follows.
      refuseIfDisposed()
      throw error
    })
  })

  function dispose() {
    isDisposed = true
  }

  return { run, refuseIfDisposed, dispose }
}

export function createPosterSaver({ platform, adapter }: { platform: PlatformKind; adapter: PosterAdapter }) {
  const flight = disposableFlight('POSTER_SAVE_DISPOSED')

  async function saveOne(address: string) {
    // Checked for each poster, so that a series stops between two of them once the page has
    // closed.
    flight.refuseIfDisposed()
    const url = httpsUrlOrEmpty(address)
    if (!url) throw codedError('INVALID_POSTER_URL', '邀请海报地址无效')
    // Returns before the shared cleanup, since `downloadInBrowser` removes its own file.
    if (platform === 'h5') return adapter.downloadInBrowser(url)
    // Asked before the download, so a refusal costs no traffic.
    if (platform === 'mini' && !(await adapter.requestMiniAlbumPermission()))
      throw codedError('ALBUM_PERMISSION_DENIED', '未获得相册权限')

    const path = await adapter.download(url)
    try {
      // An older host cannot abort its download.
      flight.refuseIfDisposed()
      await (platform === 'app' ? adapter.saveInApp(path) : adapter.saveInMiniProgram(path))
    } finally {
      // Runs after a failed save and after closing too; otherwise the downloaded picture would be
      // left on the phone.
      await adapter.cleanup(path)
    }
  }

  async function saveEach(urls: string[], onProgress?: (completed: number, total: number) => void) {
    for (const [completedCount, url] of urls.entries()) {
      await saveOne(url).catch(error => {
        // The index equals the number already saved: a failure at the third of three gives 2 of 3.
        // The error itself is extended, so its code survives.
        throw Object.assign(error, { completedCount, totalCount: urls.length })
      })
      onProgress?.(completedCount + 1, urls.length)
    }
  }

  return {
    save: (url: string) => flight.run(() => saveOne(url)),
    /** One after another; the first failure ends it. */
    saveAll: (urls: string[], onProgress?: (completed: number, total: number) => void) =>
      flight.run(() => saveEach(unique(urls), onProgress)),
    dispose() {
      // The flag goes up before the abort, so the failure that the abort causes is already taken
      // for a closed page.
      flight.dispose()
      adapter.dispose()
    },
  }
}

export function createInviteLinkCopier({ copy }: { copy: (text: string) => Promise<void> }) {
  const flight = disposableFlight('INVITE_COPY_DISPOSED')

  return {
    async copy(address: string) {
      const url = inviteUrlOrEmpty(address)
      if (!url) throw codedError('INVALID_INVITE_URL', '邀请链接无效')
      await flight.run(() => copy(url))
      // A copy that succeeds after closing ends as a failure as well, which keeps the caller from
      // announcing it.
      flight.refuseIfDisposed()
    },
    dispose: flight.dispose,
  }
}
