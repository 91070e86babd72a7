import { hostObject, hostRuntime } from '.'

export interface SystemBarsStyle {
  /** Dark status-bar icons, for a light ground. */
  darkIcons: boolean
  /** "#00000000" is transparent. */
  statusBarColor: string
  /** Android only. */
  navigationBarColor: string
}

/** `window.VoltaraStatusBar`, on iOS. It takes opaque "#rrggbb" colours only. */
export interface IosStatusBar {
  setBackground(color: string): void
  setStyle(icons: 'dark' | 'light'): void
}

/** `window.SystemBarsController`, on Android. */
export interface SystemBarsController {
  /** A controller without it is handed `null` for the activity, and takes its own. */
  mainActivity?(): object | null
  apply(activity: object | null, darkIcons: boolean, statusBarColor: string, navigationBarColor: string): void
}

const IOS_FALLBACK_COLOR = '#00143C'

export const isOpaqueHexColor = (color: string) => /^#[\da-f]{6}$/i.test(color)

function colorIosBar(statusBar: IosStatusBar, { darkIcons, statusBarColor }: SystemBarsStyle) {
  statusBar.setBackground(isOpaqueHexColor(statusBarColor) ? statusBarColor : IOS_FALLBACK_COLOR)
  statusBar.setStyle(darkIcons ? 'dark' : 'light')
}

function colorAndroidBars(controller: SystemBarsController, style: SystemBarsStyle) {
  const activity = controller.mainActivity?.() ?? null
  if (controller.mainActivity && !activity) throw new Error('The host has no main activity')
  controller.apply(activity, style.darkIcons, style.statusBarColor, style.navigationBarColor)
}

/** Throws when the host cannot do it. A plain browser's bars are not ours to colour. */
export function setSystemBars(style: SystemBarsStyle) {
  const controller = hostObject<SystemBarsController>('SystemBarsController')
  const statusBar = hostObject<IosStatusBar>('VoltaraStatusBar')
  if (controller) colorAndroidBars(controller, style)
  else if (statusBar) colorIosBar(statusBar, style)
  else if (hostRuntime()) throw new Error('The host has neither SystemBarsController nor VoltaraStatusBar')
}
