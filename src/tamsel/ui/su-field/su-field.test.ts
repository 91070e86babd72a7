import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { ENTRY } from '@/tamsel/composables/form-rules'
import SuField from './su-field.vue'

/** What the field holds after each of these has been entered in place of the text before. */
async function entered(options: object, ...texts: string[]) {
  const held = ref('')
  const host = document.createElement('div')
  const hold = (text: string) => {
    held.value = text
  }
  const app = createApp(() =>
    h(SuField, { label: '号码', ...options, modelValue: held.value, 'onUpdate:modelValue': hold }),
  )
  app.mount(host)
  const entry = host.querySelector('input') as HTMLInputElement
  for (const text of texts) {
    entry.value = text
    entry.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await nextTick()
  }
  app.unmount()
  return [held.value, entry.value]
}

test.each([
  ['138 0013 8000', '13800138000'],
  ['+86 138-0013-8000', '13800138000'],
  ['0086 13800138000', '13800138000'],
  ['8612 3456', '86123456'],
])('the pasted phone number "%s" is cleaned before it is cut', async (pasted, held) => {
  expect(await entered(ENTRY.mobile, pasted)).toEqual([held, held])
})

test('a full field refuses one more digit instead of dropping its last', async () => {
  expect(await entered(ENTRY.code, '验证码 123 456', '1239456')).toEqual(['123456', '123456'])
})
