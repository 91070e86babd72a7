import { expect, test } from 'vitest'
import { required, satisfying, useForm } from './use-form'

const passwordForm = () =>
  useForm(() => ({ password: '', again: '' }), {
    password: [required('请输入密码'), satisfying(text => text.length >= 6, '密码太短')],
    again: [(again, { password }) => again !== password && '两次不一致'],
  })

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
  expect(validate()).toBe(false)
  expect(errors.value).toEqual({ again: '两次不一致' })
})

test('the first error is the first by the rules, and a reset forgets values and errors', () => {
  const { form, firstError, validate, reset } = passwordForm()
  form.again = 'x'
  validate('again')
  validate()
  expect(firstError.value).toBe('请输入密码')

  reset()
  expect(form.again).toBe('')
  expect(firstError.value).toBeUndefined()
})
