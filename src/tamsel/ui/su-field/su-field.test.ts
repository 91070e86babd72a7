import { expect, onTestFinished, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import { ENTRY } from '@/tamsel/composables/form-rules'
import SuField from './su-field.vue'

/** A field whose owner holds this text. */
function drawField(options: object, text = '') {
  const held = ref(text)
  const host = document.body.appendChild(document.createElement('div'))
  const hold = (text: string) => {
    held.value = text
  }
  const app = createApp(() =>
    h(SuField, { label: '号码', ...options, modelValue: held.value, 'onUpdate:modelValue': hold }),
  )
  app.mount(host)
  onTestFinished(() => {
    app.unmount()
    host.remove()
  })
  return { held, entry: host.querySelector('input') as HTMLInputElement }
}

function tellOfInput(entry: HTMLInputElement) {
  entry.dispatchEvent(new InputEvent('input', { bubbles: true }))
  return nextTick()
}

/** What the field holds after each of these has been entered in place of the text before. */
async function entered(options: object, ...texts: string[]) {
  const { held, entry } = drawField(options)
  for (const text of texts) {
    entry.value = text
    await tellOfInput(entry)
  }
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

// A bar is the caret; two enclose what is selected.
test.each([
  ['a digit that the full field refuses', '139|00138000', '8', '139|00138000'],
  ['one digit too many over another', '13|9|00138000', '88', '139|00138000'],
  ['a letter', '139|8000', 'x', '139|8000'],
  ['a group of digits with its blanks', '139|8000', ' 0013 ', '1390013|8000'],
  ['a whole number before digits that no longer fit', '|12', '138 0013 8000', '13800138000|'],
])('the caret keeps its place after %s', async (_what, before, typed, after) => {
  const [head = '', selected = '', tail] = before.split('|')
  const { held, entry } = drawField(ENTRY.mobile, before.replaceAll('|', ''))
  entry.focus()
  entry.setRangeText(typed, head.length, tail === undefined ? head.length : head.length + selected.length, 'end')
  await tellOfInput(entry)
  const caret = entry.selectionEnd ?? 0
  expect(`${entry.value.slice(0, caret)}|${entry.value.slice(caret)}`).toBe(after)
  expect(held.value).toBe(entry.value)
})
