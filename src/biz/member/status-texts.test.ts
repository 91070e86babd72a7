import { expect, test } from 'vitest'
import { withdrawStatusText, withdrawStatusTone } from './status-texts'

test.each([
  [0, '审核中', 'amber'],
  [10, '审核通过', 'amber'],
  [11, '提现成功', 'green'],
  [20, '审核不通过', 'red'],
  [21, '提现失败', 'red'],
  [99, '处理中', 'amber'],
])('a withdrawal in the state %i reads "%s", in %s', (status, text, tone) =>
  expect([withdrawStatusText(status), withdrawStatusTone(status)]).toEqual([text, tone]),
)
