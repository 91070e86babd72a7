// A feed ad is a box that the phone draws over the app, exactly where the app says.
import { localAddress } from '@/kit/address'
import type { NativeFeedGeometry } from '@/tamsel/platform/native-feed-ad/geometry'
import type { NativeFeedShowRequest } from '@/tamsel/platform/native-feed-ad/host-view'
import { handleEvents, tellApp } from '../host'
import { recall } from '../memory'
import { element } from '../sheet'

const PICTURE = 'https://img.voltara.example/banners/live-camp.webp'

const views = new Map<string, HTMLElement>()

function place(view: HTMLElement, { left, top, width, height }: NativeFeedGeometry) {
  Object.assign(view.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` })
}

function drawAd(close: () => void) {
  const closeButton = element('button', 'padding: 12px 4px 12px 12px; color: #616b85; font-size: 18px', '×')
  Object.assign(closeButton, { ariaLabel: '关闭广告', onclick: close })
  const view = element(
    'aside',
    'position: absolute; display: grid; grid-template-rows: 2fr 1fr; overflow: hidden; border-radius: 16px; background: #fff; color: #131a33; font: 15px/1.5 sans-serif',
    element('div', `background: url(${localAddress(PICTURE)}) center / cover`),
    element(
      'div',
      'display: flex; align-items: center; justify-content: space-between; padding: 0 14px',
      element(
        'p',
        'display: grid',
        element('b', '', '周末去山里，装备一站配齐'),
        element('small', 'color: #616b85', '广告 · 模拟手机'),
      ),
      closeButton,
    ),
  )
  closeButton.style.pointerEvents = 'auto'
  view.ariaLabel = '信息流广告'
  return view
}

function show(request: NativeFeedShowRequest) {
  const report = (state: string, code = '') =>
    tellApp('ad.nativeFeed.state', { ...request, configRevision: 1, state, code })
  const view = drawAd(() => report('closed', 'USER_CLOSED'))
  place(view, request.geometry)
  views.set(request.viewId, view)
  // Only its close button takes touches, so that the page still scrolls under a finger on the ad.
  document.body.append(element('div', 'position: fixed; z-index: 8000; inset: 0; pointer-events: none', view))
  // Told before the answer, as a host with a preloaded ad does. Set "feedStates" to ["failed"] or [] for trouble.
  for (const state of recall('feedStates', ['loaded', 'shown'])) report(state)
  return { ok: true }
}

function change(viewId: string, how: (view: HTMLElement) => void) {
  const view = views.get(viewId)
  if (view) how(view)
  return { ok: view !== undefined }
}

handleEvents({
  'ad.nativeFeed.show': show,

  'ad.nativeFeed.geometry': ({ viewId, geometry }: NativeFeedShowRequest) =>
    change(viewId, view => place(view, geometry)),

  'ad.nativeFeed.visibility': ({ viewId, visible }: { viewId: string; visible: boolean }) =>
    change(viewId, view => view.style.setProperty('visibility', visible ? 'visible' : 'hidden')),

  'ad.nativeFeed.destroy': ({ viewId }: { viewId: string }) =>
    change(viewId, view => {
      view.parentElement?.remove()
      views.delete(viewId)
    }),
})
