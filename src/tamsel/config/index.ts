// Build constants. The operator's addresses and legal lines are build settings (`VITE_…`, see .env.example); without
// them the made-up hosts of the stand-in backend are used.
import { getAppInfo } from '@/kit/device'

const settings = import.meta.env
/** Paths follow, so a slash at the end of the setting is left out. */
const hostOf = (address: string) => address.replace(/\/+$/, '')

export const BUILD_ENV: string = settings.VITE_BUILD_ENV ?? 'release'
export const APP_ENV = Object.freeze({ appEnv: 'prod' })

export const TENANT_ID = '1'
export const API_BASE_PATH = '/app-api'
export const WEBSOCKET_PATH = '/infra/ws'

export const DEFAULT_API_HOST = hostOf(settings.VITE_API_HOST ?? 'https://api.voltara.example')
export const DEFAULT_API_BASE = DEFAULT_API_HOST + API_BASE_PATH
export const DEFAULT_WEBSOCKET_URL: string = settings.VITE_WEBSOCKET_URL ?? ''
/** A test build can be pinned to one backend: each of these, when set, is the only candidate of its kind. */
export const apiBaseOverride: string = settings.VITE_API_BASE_OVERRIDE ?? ''
export const websocketOverride: string = settings.VITE_WEBSOCKET_OVERRIDE ?? ''
export const DEFAULT_H5_BASE = hostOf(settings.VITE_H5_BASE ?? 'https://h5.voltara.example')
/** Serves the app's artwork and the update manifest. */
export const IMAGE_HOST = hostOf(settings.VITE_IMAGE_HOST ?? 'https://img.voltara.example')
/** Stands before the relative picture paths that the backend stores. */
export const FILE_CDN: string = settings.VITE_FILE_CDN ?? IMAGE_HOST
export const WECOM_SERVICE_PREFIX: string = settings.VITE_WECOM_SERVICE_PREFIX ?? 'https://wecom.voltara.example/kfid/'
export const CUSTOMER_SERVICE_URL: string =
  settings.VITE_CUSTOMER_SERVICE_URL ?? (WECOM_SERVICE_PREFIX && `${WECOM_SERVICE_PREFIX}voltara-mall`)
/** Shown for goods without a usable picture. */
export const FALLBACK_PRODUCT_PICTURE: string =
  settings.VITE_FALLBACK_PRODUCT_PICTURE ?? `${FILE_CDN}/goods/tissue-1.webp`
/** Shows how to pay from a mini program by a copied link. */
export const PAY_TUTORIAL_VIDEO: string = settings.VITE_PAY_TUTORIAL_VIDEO ?? `${FILE_CDN}/videos/orchard.mp4`

export const IOS_BUNDLE_ID: string = settings.VITE_IOS_BUNDLE_ID ?? 'example.voltara.app'
/** The 32 hexadecimal characters in the path of the operator's iOS install page. */
export const IOS_INSTALL_TOKEN: string = settings.VITE_IOS_INSTALL_TOKEN ?? '0123456789abcdef0123456789abcdef'

export const OPERATOR_LINE: string = settings.VITE_OPERATOR_LINE ?? 'Tavrin 平台 版权所有'
export const OPERATOR_NAME: string = settings.VITE_OPERATOR_NAME ?? 'Tavrin 平台'
export const POLICY_UPDATED_DATE: string = settings.VITE_POLICY_UPDATED_DATE ?? '2026年8月23日'
export const ICP_NUMBER: string = settings.VITE_ICP_NUMBER ?? '示例ICP备00000000号'

const ENVIRONMENT_NAMES: Record<string, string> = { release: '正式版', trial: '体验版' }

export function logBuild() {
  if (BUILD_ENV in ENVIRONMENT_NAMES) console.info(`当前运行环境：${ENVIRONMENT_NAMES[BUILD_ENV]}`, APP_ENV)
  console.info(`[Voltara ${getAppInfo().resourceVersion}]`)
}
