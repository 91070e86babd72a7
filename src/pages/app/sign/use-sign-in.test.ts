/*
 * Opens the sign-in a minute before midnight and follows it into the next day, and through a lost
 * answer.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useSignIn } from './use-sign-in'

const backend = useStandIn()
const SUMMARY = '/member/sign-in/record/get-summary'

async function opened() {
  // Starts at 23:59, so the 60 seconds of passMidnight reach the next day.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: new Date('2026-03-04T23:59+08:00') })
  onTestFinished(() => void vi.useRealTimers())
  await backend.signIn()
  const { result } = inPage(useSignIn)
  await backend.settled()
  return result
}

async function passMidnight() {
  vi.advanceTimersByTime(60_000)
  await backend.settled()
}

test('a page left open overnight signs in again the next day, also when nothing could be read at midnight', async () => {
  const { summary, isSignedIn, signIn } = await opened()
  await signIn()
  expect([isSignedIn.value, summary.data?.continuousDay]).toEqual([true, 4])

  await backend.fail(SUMMARY, { status: 500 })
  await passMidnight()
  // The old summary still says signed in, but it was read on another day and no longer counts. The
  // failed reload shows no toast.
  expect([isSignedIn.value, backend.toast()]).toEqual([false, undefined])
  await signIn()
  expect([isSignedIn.value, summary.data?.continuousDay]).toEqual([true, 5])
})

test('a sign-in whose answer was lost shows as made', async () => {
  const { isSignedIn, showsResult, signIn } = await opened()
  await backend.fail('/member/sign-in/record/create', { drop: true })
  await signIn()
  // Without an answer there is no result to show. The summary read afterwards tells that the
  // sign-in was made.
  expect([isSignedIn.value, showsResult.value]).toEqual([true, false])
})
