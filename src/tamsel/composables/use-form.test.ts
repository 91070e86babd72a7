/*
 * Calls `useForm` bare, with no component around it, on a two-field form whose `again` is judged
 * against `password`. Each test builds its own form, so marks and values don't pass from one to
 * the next. The toast and the document's body are shared by them all. What a rule finds is read
 * from `errors`, which speaks of marked fields alone.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { hideToast } from '@/kit/messages'
import { messages } from '@/kit/messages/state'
import { required, satisfying, useForm } from './use-form'

const passwordForm = (options?: { live: boolean }) =>
  useForm(
    () => ({ password: '', again: '' }),
    {
      password: [required('请输入密码'), satisfying(text => text.length >= 6, '密码太短')],
      again: [(again, { password }) => again !== password && '两次不一致'],
    },
    options,
  )

test('a field is silent until it is validated, and then its error follows the typing', () => {
  const { form, errors, validate } = passwordForm()
  form.password = '  '
  expect(errors.value).toEqual({})

  expect(validate('password')).toBe(false)
  expect(errors.value).toEqual({ password: '请输入密码' })
  form.password = 'abc'
  expect(errors.value).toEqual({ password: '密码太短' })
  form.password = 'abcdef'
  expect(errors.value).toEqual({})
  // With no names given, both fields are asked: `password` is sound and loses its mark, while
  // `again` is still empty and differs from 'abcdef'.
  expect(validate()).toBe(false)
  expect(errors.value).toEqual({ again: '两次不一致' })
})

test('a failed check says the first fault in a toast, and leads there past other marks', async () => {
  // The nameless input stands first and shows an error, so it would take the focus if the field's
  // name did not go before such marks.
  document.body.innerHTML = '<div class="page"><input aria-invalid="true"><input name="password"></div>'
  const { validate } = passwordForm()
  expect(validate()).toBe(false)
  // `validate` moves the focus in a `nextTick` of its own, queued before this one.
  await nextTick()
  expect(messages.toast?.title).toBe('请输入密码')
  expect(document.activeElement).toBe(document.querySelector('[name="password"]'))
})

test('a sound form that is emptied after its submit is silent again, and so is one that is reset', () => {
  const { form, errors, validate, reset } = passwordForm()
  validate()
  reset()
  expect([form, errors.value]).toEqual([{ password: '', again: '' }, {}])

  Object.assign(form, { password: 'abcdef', again: 'abcdef' })
  expect(validate()).toBe(true)
  // The passed check has left no field marked, so `errors` does not look at the emptied one.
  form.password = ''
  expect(errors.value).toEqual({})
})

test('a field that is reset by itself is silent, and leaves the others as they are', () => {
  const { form, errors, validate, reset } = passwordForm()
  Object.assign(form, { password: 'abc', again: 'ab' })
  validate()
  // An empty `again` still differs from 'abc': it is silent because its mark is gone, not because
  // it is sound.
  reset('again')
  expect([form, errors.value]).toEqual([{ password: 'abc', again: '' }, { password: '密码太短' }])
})

test('a live form marks a field while it is typed, without a toast', () => {
  // A failed check in an earlier test leaves its toast in the shared `messages`.
  hideToast()
  const { form, errors, validate } = passwordForm({ live: true })
  form.password = 'abc'
  expect(errors.value).toEqual({ password: '密码太短' })
  validate()
  expect(messages.toast).toBeUndefined()
})
