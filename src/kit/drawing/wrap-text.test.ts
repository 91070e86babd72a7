import { expect, test } from 'vitest'
import { wrapText } from './wrap-text'

const fitsFour = (line: string) => [...line].length <= 4

test.each([
  ['', 2, []],
  ['轻弹跑鞋', 1, ['轻弹跑鞋']],
  ['轻弹缓震跑鞋', 1, ['轻弹缓…']],
  ['轻弹缓震透气跑鞋', 2, ['轻弹缓震', '透气跑鞋']],
  ['轻弹缓震透气网面跑鞋', 2, ['轻弹缓震', '透气网…']],
  ['轻弹缓震\n 跑鞋', 2, ['轻弹缓震', '跑鞋']],
  ['林知🌸🌸🌸', 1, ['林知🌸…']],
])('%j in %i lines of four characters', (text, maxLines, lines) => {
  expect(wrapText(text, maxLines, fitsFour)).toEqual(lines)
})
