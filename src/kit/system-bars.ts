import { hostObject, hostRuntime } from './host'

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
  mainActivity(): object | null
  apply(activity: object, darkIcons: boolean, statusBarColor: string, navigationBarColor: string): void
}

const IOS_FALLBACK_COLOR = '#00143C'

export const isOpaqueHexColor = (color: string) => /^#[\da-f]{6}$/i.test(color)

function colorIosBar({ darkIcons, statusBarColor }: SystemBarsStyle) {
  const statusBar = hostObject<IosStatusBar>('VoltaraStatusBar')
  if (!statusBar) throw new Error('The host has no VoltaraStatusBar')
  statusBar.setBackground(isOpaqueHexColor(statusBarColor) ? statusBarColor : IOS_FALLBACK_COLOR)
  statusBar.setStyle(darkIcons ? 'dark' : 'light')
}

function colorAndroidBars({ darkIcons, statusBarColor, navigationBarColor }: SystemBarsStyle) {
  const controller = hostObject<SystemBarsController>('SystemBarsController')
  const activity = controller?.mainActivity()
  if (!controller || !activity) throw new Error('The host has no SystemBarsController, or no main activity')
  controller.apply(activity, darkIcons, statusBarColor, navigationBarColor)
}

/** Throws when the host cannot do it. A plain browser's bars are not ours to colour. */
export function setSystemBars(style: SystemBarsStyle) {
  const os = hostRuntime()?.getDeviceInfo().osName
  if (os === 'ios') colorIosBar(style)
  if (os === 'android') colorAndroidBars(style)
}
