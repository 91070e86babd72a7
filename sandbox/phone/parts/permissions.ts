import type { AuthorizeSetting, AuthorizeState } from '@/kit/host'
import type { HostPermissions, PermissionAnswer } from '@/kit/host/permissions'
import { provideHostObject } from '../host'
import { remember } from '../memory'
import { answerLater, answerNow } from '../script'
import { presentSheet } from '../sheet'
import { permissions } from './runtime'

const THINGS = { locationAuthorized: '位置', cameraAuthorized: '相机', albumAuthorized: '照片和视频' }

/** A refusal that is not for good leaves the system free to ask again. */
const STATE_AFTER = { all: 'authorized', coarse: 'authorized', no: 'not determined', never: 'denied' } as const

const setPermission = (key: keyof AuthorizeSetting, state: AuthorizeState) =>
  remember('permissions', { ...permissions(), [key]: state })

/** The system's own question, unless it has been settled. */
export async function askPermission(key: keyof AuthorizeSetting) {
  const state = permissions()[key]
  if (state !== 'not determined') return state === 'authorized' ? 'all' : 'never'
  const choice = await presentSheet<keyof typeof STATE_AFTER>({
    title: `允许 Voltara 使用${THINGS[key]}？`,
    choices: {
      允许: 'all',
      ...(key === 'locationAuthorized' && { 仅大致位置: 'coarse' }),
      拒绝: 'no',
      不再询问: 'never',
    },
  })
  setPermission(key, STATE_AFTER[choice])
  return choice
}

async function request(names: string[]): Promise<PermissionAnswer> {
  const choice = await askPermission(names.join().includes('LOCATION') ? 'locationAuthorized' : 'cameraAuthorized')
  return {
    granted: names.filter(name => choice === 'all' || (choice === 'coarse' && name.includes('COARSE'))),
    deniedAlways: choice === 'never' ? names : [],
  }
}

async function showSettings() {
  const allows = await presentSheet({ title: 'Voltara 的系统设置', choices: { 全部允许: true, '返回 Voltara': false } })
  if (allows) remember('permissions', Object.fromEntries(Object.keys(THINGS).map(key => [key, 'authorized'])))
}

provideHostObject<HostPermissions>('VoltaraPermissions', {
  request: (names, reply) => answerLater('requestPermissions', names, reply, () => request(names)),
  openAppSettings: () => answerNow('openAppSettings', undefined, () => void showSettings()),
})
