import { expect, it } from 'vitest'
import type { UpdateItem } from '@/tamsel/platform/update/items'
import { restoreUpdateCenterState, type UpdateCenterState } from '@/tamsel/platform/update/state'
import { backRefusal, formatPackageSize, mainPackageDelay, progressText, updateView } from './update-view'

const item = (fields: Partial<UpdateItem> = {}) =>
  ({ packageKey: 'aigc', packageType: 2, status: 'available', progress: 0, ...fields }) as UpdateItem
const forcedMain = (status: UpdateItem['status']) => item({ packageKey: 'main', mandatory: true, status })
const forcedApp = (status: UpdateItem['status']) => item({ packageType: 'APP', mandatory: true, status })

const state = (items: UpdateItem[], running = false): UpdateCenterState =>
  restoreUpdateCenterState({ items, running, mandatory: items.some(item => item.mandatory) }, 0)

it.each([
  [
    'an optional module',
    state([item()]),
    { title: '资源更新', canClose: true, canDefer: true, primaryLabel: '全部更新' },
  ],
  ['a mandatory app', state([forcedApp('available')]), { title: '应用更新', canClose: false, canDefer: false }],
  ['an app handed over', state([forcedApp('awaiting_system_install')]), { isAllDone: true, primaryLabel: '更新完成' }],
  ['a failed mandatory main', state([forcedMain('failed')]), { canClose: true, canDefer: false, hasPrimary: false }],
  ['an installed mandatory main', state([forcedMain('success')]), { hasPrimary: true, primaryLabel: '更新完成' }],
  [
    'one done and one failed',
    state([item({ status: 'success', progress: 100 }), item({ status: 'failed' })]),
    { progress: 50, primaryLabel: '重试失败资源' },
  ],
  [
    'a run',
    state([item({ status: 'downloading' }), item({ status: 'verifying' }), item({ status: 'failed' })], true),
    { canClose: false, canDefer: false, primaryLabel: '正在更新 2 个资源' },
  ],
  ['nothing', state([]), { progress: 0, isAllDone: false, canClose: true }],
])('shows %s', (_, given, view) => {
  expect(updateView(given)).toMatchObject(view)
})

it.each([
  [state([forcedMain('available')]), 300, '本次更新完成后才能继续使用'],
  [state([forcedMain('failed')]), 3000, '本次更新完成后才能继续使用'],
  [state([forcedMain('available')], true), undefined, '资源更新中，请稍候'],
  [state([item({ packageKey: 'main' })]), undefined, undefined],
])('starts only a mandatory main package by itself, and holds the user meanwhile: %#', (given, delay, refusal) => {
  expect([mainPackageDelay(given), backRefusal(given)]).toEqual([delay, refusal])
})

it('writes sizes', () => {
  expect([0, 1536, 3 * 1048576].map(formatPackageSize)).toEqual(['大小未知', '1.5 KB', '3.0 MB'])
  expect(progressText(item({ totalBytes: 2048, downloadedBytes: 0 }))).toBe('0 KB / 2.0 KB')
})
