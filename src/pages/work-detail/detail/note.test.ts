/*
 * Checks the text and filter helpers of a note on plain records, without a page or a backend.
 */
import { expect, test } from 'vitest'
import type { WorkSubTask } from '@/biz/studio/api'
import { noteStages, outlineStateText, splitNoteCopy, wholeOutlineText } from './note'

// In the third row no line follows the title, so the body falls back to the whole copy, label
// included.
test.each([
  ['\n标题： 秋茶\n\n正文：\n很香 \n真的', '秋茶', '很香\n真的'],
  ['秋茶\n很香', '秋茶', '很香'],
  ['标题:秋茶', '秋茶', '标题:秋茶'],
  [' ', '', ''],
])('the copy %j', (copy, title, body) => expect(splitNoteCopy(copy)).toEqual({ title, body }))

test('a picture that was deleted is neither counted nor saved', () => {
  const picture = { taskIndex: 1, stage: 'image', status: 'completed' } as const
  const subTasks: WorkSubTask[] = [
    { ...picture, id: 1, status: 'deleted' },
    { ...picture, id: 2 },
  ]
  expect(noteStages({ subTasks, resultText: '' }).images).toMatchObject([{ id: 2 }])
})

test('the whole outline leaves out deleted pages and empty lines', () => {
  const steps: WorkSubTask[] = [
    { id: 1, taskIndex: 1, stage: 'outline', status: 'completed', label: '封面图', title: '甲', prompt: '乙' },
    { id: 2, taskIndex: 2, stage: 'outline', status: 'deleted', title: '丙' },
    { id: 3, taskIndex: 3, stage: 'outline', status: 'failed', prompt: '丁' },
  ]
  // The heading takes its number from `taskIndex`, so the third page stays P3 after the second is
  // dropped.
  expect(wholeOutlineText(steps)).toBe('P1 封面图\n甲\n乙\n\nP3\n丁')
  // One failed step is enough, as none is pending or processing.
  expect(outlineStateText(steps)).toBe('部分失败')
})
