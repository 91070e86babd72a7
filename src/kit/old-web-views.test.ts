import { expect, test } from 'vitest'
import { h, render } from 'vue'
import './old-web-views'

// Like the oldest web views, jsdom has no `inert` of its own.
test.each([
  [true, false],
  [false, true],
])('a button on a page with inert %s takes the focus: %s', (inert, takesFocus) => {
  const root = document.body.appendChild(document.createElement('div'))
  render(h('section', { inert }, h('button')), root)
  root.querySelector('button')?.focus()
  expect(root.contains(document.activeElement)).toBe(takesFocus)
})
