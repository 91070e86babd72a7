import { httpRequest } from '@/kit/network'
import { DEFAULT_H5_BASE, IMAGE_HOST, IOS_BUNDLE_ID, IOS_INSTALL_TOKEN } from '@/tamsel/config'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { demand, MAIN_PACKAGE } from '@/tamsel/platform/update/manifest'
import { UPDATE_APP_KEY } from '@/tamsel/platform/update/manifest-file'
import { hasCredentials, parseAddress } from './address'

/** Empty when the operator has no such page. */
export const IOS_INTERNAL_INSTALL_URL = IOS_INSTALL_TOKEN && `${DEFAULT_H5_BASE}/internal-ios/${IOS_INSTALL_TOKEN}/`
export const IOS_UNREAD = 'iOS 版本读取失败，请重试'

export type IosPackageInfo = Record<string, unknown> & { versionName: string }

const recordsOf = (list: unknown) => (Array.isArray(list) ? list.map(fieldsOf) : [])

async function readManifest() {
  const url = `${IMAGE_HOST}/app-updates/${UPDATE_APP_KEY}/ios/manifest.json?_=${Date.now()}`
  const answer = await httpRequest({ url, timeout: 10_000 }).catch(() => undefined)
  demand(answer?.statusCode === 200, IOS_UNREAD)
  return fieldsOf(typeof answer.data === 'string' ? JSON.parse(answer.data) : answer.data)
}

export async function fetchIosManifest(): Promise<IosPackageInfo> {
  const { platform, appKey, packages } = await readManifest()
  demand(platform === 'ios' && appKey === UPDATE_APP_KEY, 'iOS 更新清单无效')

  const app = recordsOf(packages).find(entry => entry.packageType === 'APP' && entry.packageKey === MAIN_PACKAGE)
  const [newest] = recordsOf(app?.versions).sort((a, b) => Number(b.versionCode) - Number(a.versionCode))
  const versionName = textOf(newest?.versionName)
  demand(newest?.bundleId === IOS_BUNDLE_ID && versionName && Number(newest.packageSize) > 0, 'iOS 安装包暂不可用')

  const address = parseAddress(newest.installManifestUrl)
  const isOurs = address?.origin === new URL(IMAGE_HOST).origin && !hasCredentials(address)
  demand(isOurs && address.pathname.endsWith('.plist'), 'iOS 安装入口无效')
  return { ...newest, versionName }
}
