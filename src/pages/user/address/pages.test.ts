import { expect, test, vi } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { ADDRESS_BOOK_CHANGED } from '@/biz/address/changes'
import { back } from '@/tamsel/router'

vi.mock('@/tamsel/router', async original => ({ ...(await original()), back: vi.fn() }))

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/user/address/edit')

test('an address that could not be deleted stays, for the order that it was chosen for too', async () => {
  const hear = vi.fn()
  ADDRESS_BOOK_CHANGED.on(hear)
  await backend.signIn()
  const page = await openPage('/pages/user/address/edit?id=602')
  async function remove() {
    await page.tap('删除')
    answerDialog('confirm')
    await backend.settled()
  }

  await backend.fail('/member/address/delete', { answer: { code: 500, msg: '系统繁忙', data: null } })
  await remove()
  expect([backend.toast(), hear.mock.calls, vi.mocked(back).mock.calls]).toEqual(['系统繁忙', [], []])
  await remove()
  expect(hear).toHaveBeenCalledWith({ removedId: 602 })
  expect(back).toHaveBeenCalledOnce()
})

test('an address whose answer was lost may have changed, and the order that it was chosen for hears of it', async () => {
  const hear = vi.fn()
  ADDRESS_BOOK_CHANGED.on(hear)
  await backend.signIn()
  const page = await openPage('/pages/user/address/edit?id=602')
  await backend.fail('/member/address/update', { drop: true })
  await page.tap('保存')
  await backend.settled()
  expect(hear).toHaveBeenCalledExactlyOnceWith({})
})
