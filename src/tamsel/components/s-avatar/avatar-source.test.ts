import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { avatarSource } from './avatar-source'

test.each([
  [undefined, '/static/app-icons/192x192.png'],
  ['  ', '/static/app-icons/192x192.png'],
  [' /avatars/a.png ', 'https://img.voltara.example/avatars/a.png'],
  ['http://other.example/a.png', 'https://other.example/a.png'],
  ['CONTENT://media/7', 'CONTENT://media/7'],
  ['/storage/emulated/0/a.jpg', '/storage/emulated/0/a.jpg'],
  ['_doc/a.jpg', '_doc/a.jpg'],
])('%j shows %s', (src, shown) => {
  setActivePinia(createPinia())
  expect(avatarSource(src)).toBe(shown)
})
