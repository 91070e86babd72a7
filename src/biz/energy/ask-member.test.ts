import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { askMember } from './ask-member'

const backend = useStandIn()

test.each([
  [10002, true],
  [10003, false],
])('a question to member 10002 that %i confirms is answered by %s', async (memberId, isConfirmed) => {
  await backend.signIn(10002)
  const answer = askMember({ title: '确认申请退出' })
  await backend.signIn(memberId)
  const [question] = messages.questions
  if (question?.kind === 'modal') question.confirm('')
  expect(await answer).toBe(isConfirmed)
})
