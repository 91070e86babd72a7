import { expect, test } from 'vitest'
import { h, nextTick, shallowRef } from 'vue'
import { typeInto } from '#sandbox/hands'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { submitPowerCardAllocation } from '../../manager/card-orders'
import { loadManagerCenter } from '../../manager/center'
import RecordsPanel from './records-panel.vue'

const backend = useStandIn()

test('cards that were just handed on show in the records, also after a search for somebody else', async () => {
  await backend.signIn()
  await useUserStore().getInfo()
  const center = shallowRef(await loadManagerCenter())
  const { root, tap } = drawn(() => h(RecordsPanel, { center: center.value }))
  await tap('划拨记录')
  await typeInto(root, '请输入用户ID或昵称', '没有这个人')
  root.querySelector('form')?.requestSubmit()
  await backend.settled()
  expect(root.textContent).toContain('暂无记录')
  await submitPowerCardAllocation(center.value, 10005, '7')
  // The render function reads the ref, so a new value reaches the mounted panel as a changed prop;
  // the row must show in spite of the search submitted above.
  center.value = await loadManagerCenter()
  await nextTick()
  expect(root.querySelector('tbody tr')?.textContent).toMatch(/^10005支出.*7张$/)
})
