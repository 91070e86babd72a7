import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { PowerCardUserOrder } from '@/tamsel/api/energy/power-card'
import { minuteText } from './lists'
import { ORDER_STAGES } from './orders'
import { recordView } from './records'
import { usePageSound } from './use-page-sound'

const playing = vi.hoisted(() => new Set<object>())
vi.mock('@/kit/audio', () => ({
  createAudioPlayer(sound: object) {
    playing.add(sound)
    return { release: () => playing.delete(sound) }
  },
}))
useStandIn()

test('a page has one player while it shows, and a switch turned off stays off', async () => {
  const { result: isOn, cover, uncover, close } = inPage(() => usePageSound('/static/electricity/battery.mp3'))
  const toggle = () => {
    isOn.value = !isOn.value
  }
  await nextTick()
  const players = [playing.size]
  for (const step of [cover, uncover, toggle, cover, uncover, toggle, close]) {
    step()
    await nextTick()
    players.push(playing.size)
  }
  expect(players).toEqual([1, 0, 1, 0, 0, 0, 1, 0])
})

test.each([
  [new Date(2026, 2, 5, 9, 7, 59).getTime(), '2026-03-05 09:07'],
  [String(new Date(2026, 2, 5, 9, 7).getTime()), '2026-03-05 09:07'],
  [new Date(2026, 2, 5, 9, 7).getTime() / 1000, '2026-03-05 09:07'],
  ['2026-03-05T09:07:00', '--'],
  [null, '--'],
  [undefined, '--'],
])('the time %j reads %s', (time, text) => expect(minuteText(time)).toBe(text))

test('an order in an unknown state is counted in no stage', () => {
  const order = { status: 'CLOSED' } as unknown as PowerCardUserOrder
  expect(ORDER_STAGES.filter(({ takes }) => takes(order))).toEqual([])
})

test.each([
  [
    { recordType: 'ACQUIRE', sourceType: 'ACTIVATION', status: 'SUCCESS', quantity: 2 },
    { title: '获得电力卡', source: '店长激活', amount: '+2', state: '获得成功' },
  ],
  [
    { recordType: 'EXPIRE', sourceType: 'LOTTERY', status: 'PENDING' },
    { title: '使用电力卡', source: 'LOTTERY', amount: '-0', state: 'PENDING' },
  ],
  [{ recordType: 'USE' }, { number: '--', source: '--', state: '--' }],
])('the record %j', (record, view) => expect(recordView({ id: 1, ...record })).toMatchObject(view))
