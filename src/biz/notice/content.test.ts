import { expect, test } from 'vitest'
import { noticeContentHtml, noticeSummaryText } from './content'

test.each([
  [undefined, ''],
  ['A&B\nC', 'A&amp;B<br>C'],
  ['1 < 2\r\n3 > 2\r4', '1 &lt; 2<br>3 &gt; 2<br>4'],
  ['<p>A & B\n</p>', '<p>A & B\n</p>'],
  ['a <b', 'a &lt;b'],
])('the body %j is shown as %j', (content, html) => {
  expect(noticeContentHtml(content)).toBe(html)
})

test('a summary is one line without tags', () => {
  expect(noticeSummaryText('<p>Hello&nbsp;<b>World</b></p>\n<p>again</p>')).toBe('Hello&nbsp; World again')
})
