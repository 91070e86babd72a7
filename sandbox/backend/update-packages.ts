// The packages that the manifest can offer. None is offered until the `offerUpdate` control says so.
import { createHash } from 'node:crypto'
import type { UpdateMode } from '@/tamsel/platform/update/manifest'
import { defineArea } from './core/area'
import { PICTURE_HOST } from './core/hosts'
import { type World, worldState } from './core/world'

const FOLDER = `${PICTURE_HOST}/app-updates/ksv-elec/android`
const PUBLISH_TIME = Date.UTC(2026, 8, 8, 2, 30)

const PACKAGES = {
  main: {
    entry: { packageType: 'WGT', packageKey: 'main', packageName: '主程序资源' },
    version: { versionCode: 510, versionName: '3.0.6', releaseNotes: '首页加载更快，修复收银台偶尔不显示优惠的问题' },
    fileName: 'main-510.wgt',
    size: 412_000,
  },
  module: {
    entry: { packageType: 'WGT', packageKey: 'aigc', packageName: 'AI 创作' },
    version: { versionCode: 121, versionName: '1.2.1', releaseNotes: '新增三种写真风格，作品可以批量保存' },
    fileName: 'aigc-121.wgt',
    size: 186_000,
  },
  app: {
    entry: { packageType: 'APP', packageKey: 'main', packageName: 'Voltara' },
    version: {
      versionCode: 520,
      versionName: '3.1.0',
      releaseNotes: '全新的智算中心；寄快递可以粘贴整段地址； 提升启动速度与稳定性',
    },
    fileName: 'voltara-520.apk',
    size: 1_260_000,
  },
}

type PackageName = keyof typeof PACKAGES
type Package = (typeof PACKAGES)[PackageName]

interface Offer {
  mode: UpdateMode
  /** Publishes a hash that the file doesn't have. */
  wrongHash?: boolean
  /** Further fields of the version, such as `rollout` or `allowedUserIds`. */
  fields?: object
}

const offers = worldState(() => new Map<string, Offer>())

/** The first line says which version the file is; the simulated phone reads it when it installs. */
function fileOf({ version: { versionCode, versionName }, size }: Package) {
  const file = Buffer.alloc(size, '.')
  file.write(`${JSON.stringify({ versionCode, versionName })}\n`)
  return file
}

const sha256 = (content: Buffer | string) => createHash('sha256').update(content).digest('hex')

function manifestEntry(offered: Package, { mode, wrongHash, fields }: Offer) {
  const version = {
    ...offered.version,
    updateMode: mode,
    downloadUrl: `https://${FOLDER}/${offered.fileName}`,
    packageSize: offered.size,
    packageSha256: sha256(wrongHash ? 'another file' : fileOf(offered)),
    minBaseVersionCode: 500,
    publishTime: PUBLISH_TIME,
    ...fields,
  }
  return { ...offered.entry, versions: [version] }
}

export const manifestPackages = (world: World) =>
  Object.entries(PACKAGES).map(([name, offered]) => manifestEntry(offered, offers(world).get(name) ?? { mode: 'NONE' }))

export default defineArea({
  files: Object.fromEntries(
    Object.values(PACKAGES).map(offered => [
      `GET ${FOLDER}/${offered.fileName}`,
      () =>
        new Response(fileOf(offered), {
          headers: { 'content-type': 'application/octet-stream', 'content-length': String(offered.size) },
        }),
    ]),
  ),

  controls: {
    /** `{ name: 'main', mode: 'FORCE', wrongHash: true }` */
    offerUpdate: (world, { name, ...offer }: Offer & { name: PackageName }) => void offers(world).set(name, offer),
  },
})
