import { beforeEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { cancel, getMy, open, upgrade } from '@/tamsel/api/energy/collector'
import { isSuccess, unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { changeMembership } from './change-membership'

const API = '/energy/collector'
const LONGEST_LOCK_MS = 45 * 86_400_000

const backend = useStandIn()

const joining = (call: typeof open, targetLevelVersionId: number) => () =>
  changeMembership('参与收藏家', `join:${targetLevelVersionId}`, idempotencyKey =>
    call({ targetLevelVersionId, idempotencyKey }),
  )
const leave = () => changeMembership('退出收藏家', 'leave', idempotencyKey => cancel({ idempotencyKey }))

async function standing() {
  const membership = await unwrap(getMy())
  return `${membership?.status} ${membership?.levelCode}`
}

beforeEach(async () => {
  await backend.control('assets', { memberId: 10003, compute: 5000 })
  await backend.signIn(10003)
  await useUserStore().getInfo()
})

test('every change whose answer is lost is found in the membership, and can be made again', async () => {
  const changes = [
    ['open', joining(open, 101), 'ACTIVE L1'],
    ['upgrade', joining(upgrade, 102), 'ACTIVE L2'],
    ['cancel', leave, 'UNSTAKING L2'],
  ] as const
  for (const [path, change, reached] of [...changes, ...changes]) {
    await backend.fail(`${API}/${path}`, { drop: true })
    expect([isSuccess(await change()), await standing()]).toEqual([true, reached])
    await backend.stepTime(LONGEST_LOCK_MS)
  }
})

test('whoever has left since a join that nobody saw is asked before they join again', async () => {
  const join = joining(open, 101)
  await backend.fail(`${API}/open`, { drop: true, times: 3 })
  expect(isSuccess(await join())).toBe(false)
  await leave()
  await backend.stepTime(LONGEST_LOCK_MS)

  const again = join()
  const question = await vi.waitUntil(() => messages.questions[0])
  if (question?.kind === 'modal') question.confirm('')
  expect([isSuccess(await again), await standing(), !!question]).toEqual([true, 'ACTIVE L1', true])
})
