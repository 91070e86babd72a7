import { expect, test } from 'vitest'
import type { Component } from 'vue'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import Record from '../electricity-record.vue'
import Orders from '../orders.vue'

const backend = useStandIn()

async function opened(component: Component) {
  await backend.signIn()
  const page = drawPage(component)
  await backend.settled()
  return page
}

test('cards that were gained and cards that were used are listed apart', async () => {
  const { screen, tap } = await opened(Record)
  const titles = () => new Set([...screen.querySelectorAll('article h2')].map(({ textContent }) => textContent))
  expect(titles()).toEqual(new Set(['获得电力卡']))
  await tap('使用记录')
  expect(titles()).toEqual(new Set(['使用电力卡']))
})

test.each([
  ['orders', Orders, '/energy/power-card/user-order/page'],
  ['records', Record, '/energy/power-card/record/page'],
])('a refused list of %s offers the retry, and does not say that there is none', async (_, component, path) => {
  await backend.fail(path, { answer: { code: 1, msg: '系统繁忙' } })
  const { screen, tap } = await opened(component)
  expect(screen.textContent).not.toContain('暂无')
  await tap('重新加载')
  await backend.settled()
  expect(screen.querySelector('li, article, .tile')).not.toBeNull()
})
