import { expect, it } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { tamsel } from '@/tamsel'
import { dataOf } from '@/tamsel/request'
import { API_MODULES } from '.'

useStandIn()

it('lists every module of the API folders', () => {
  const listed = Object.values<object>(API_MODULES)
  const files = import.meta.glob<object>(['./*/*.ts', '!./*/*.test.ts'], { eager: true })
  expect(Object.entries(files).flatMap(([file, module]) => (listed.includes(module) ? [] : file))).toEqual([])
})

it('reaches the live rooms through the framework object', async () => {
  const rooms = await dataOf(tamsel.$api.app.mplive.getRoomList([9102, 9101]))
  expect(rooms?.map(({ id }) => id)).toEqual([9102, 9101])
})
