/*
 * Runs useInviter in a page against a sandbox backend that records requests and can be told how to
 * answer a path. panelOf signs a member in and loads the status; previewed goes on to open the
 * dialog and look a keyword up, so that the next tap in a test is the one meant to bind. Answers
 * for a path are queued before the step that asks for it, and the checks read the card, the toast
 * and the bindings sent.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { takeTime } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { getTeamPage } from '@/tamsel/api/member/fans'
import type { InviterBinding } from '@/tamsel/api/member/user'
import { useUserStore } from '@/tamsel/stores/user'
import { useInviter } from './use-inviter'

const standIn = useStandIn()

const BIND = '/member/user/update-parent'
const STATUS = `${BIND}/status`
const LONG_ID = '1964018852731289604'

const bindings = async () => (await standIn.calls(BIND)).map(({ body }) => body as InviterBinding)

async function panelOf(memberId: number) {
  await standIn.signIn(memberId)
  const { result: inviter } = inPage(useInviter)
  await inviter.refresh()
  return inviter
}

/** A new member's dialog, after the keyword has been looked up by a double tap, and what came has been read. */
async function previewed(keyword: string) {
  const inviter = await panelOf(await standIn.control('register'))
  // Opening comes before typing, because showEntry empties the keyword.
  await inviter.openInviterEntry()
  inviter.keyword = keyword
  for (const _ of ['first half', 'second half']) await inviter.bindInviter()
  // The second half of the double tap already finds a candidate in the preview, and still must not
  // bind. takeTime then lets the next tap count as one of its own.
  expect(await bindings()).toEqual([])
  takeTime()
  return inviter
}

afterEach(() => vi.useRealTimers())

describe('the entry', () => {
  // A bound member sees the entry even with 0 seconds left, an expired one does not even with 60.
  // For an unbound member the seconds decide, and absent seconds count as none.
  it.each([
    [{ status: 'BOUND', remainingSeconds: 0 }, true],
    [{ status: 'EXPIRED', remainingSeconds: 60 }, false],
    [{ status: 'UNBOUND', remainingSeconds: 60 }, true],
    [{ status: 'UNBOUND', remainingSeconds: 0 }, false],
    [{ status: 'UNBOUND' }, false],
  ])('with %j shows: %s', async (data, isVisible) => {
    await standIn.fail(STATUS, { answer: { code: 0, data } })
    expect((await panelOf(10001)).isEntryVisible).toBe(isVisible)
  })

  it('answers a rate limit with a dialog, and no mask behind it', async () => {
    // This first load succeeds and makes the entry visible; without it, openInviterEntry would
    // return before asking for the status.
    const inviter = await panelOf(10001)
    await standIn.fail(STATUS, { status: 429 })
    await inviter.openInviterEntry()
    expect(messages.questions).toMatchObject([
      { options: { content: '请求频繁，请稍后再试', confirmText: '我知道了' } },
    ])
    // The mask is gone, no toast doubles the dialog, and the entry stays because a refused load
    // does not touch the status that was there.
    expect([messages.loading.count, standIn.toast(), inviter.isEntryVisible]).toEqual([0, undefined, true])
    messages.questions[0]?.dismiss()
  })

  it('shows what the statistics know when the lookup fails, and nothing without an id', async () => {
    const inviter = await panelOf(10001)
    // An id of 0 means that there is no inviter to show, so the card stays undefined and a toast
    // says so.
    await standIn.fail('/member/fans/team-statistics', { answer: { code: 0, data: { userParentId: 0 } } })
    await inviter.openInviterEntry()
    expect([inviter.card, standIn.toast()]).toEqual([undefined, '未查询到当前邀请人'])

    // With the exact lookup refused, the card is built from the team statistics alone: the id is
    // known, the next three fields stay empty and the counts read 0.
    await standIn.fail('/member/user/exact-query', { answer: { code: 400 } })
    await inviter.openInviterEntry()
    expect(inviter.card).toMatchObject({ name: '许多多', activated: true })
    expect(inviter.card?.fields?.map(({ value }) => value)).toEqual(['10005', '', '', '', '0', '0'])
  })
})

describe('binding', () => {
  it('is offered to nobody whom the backend does not let bind', async () => {
    // 60 seconds are left here, so only eligible: false can be what makes canBind false.
    await standIn.fail(STATUS, {
      answer: { code: 0, data: { status: 'UNBOUND', eligible: false, remainingSeconds: 60 } },
    })
    expect((await panelOf(10001)).canBind).toBe(false)
  })

  // The first two keywords fail isValidKeyword and are not looked up at all. The other two are
  // looked up, but their preview is not eligible, so no tap gets as far as confirm.
  it.each([
    ['', '请输入正确的邀请码或用户UID'],
    ['10\t001', '请输入正确的邀请码或用户UID'],
    ['NOBODY', '未找到该邀请码或UID对应的用户'],
    ['10006', '该用户账号已被冻结'],
  ])('writes nothing for "%s", however often it is tapped', async (keyword, text) => {
    const inviter = await previewed(keyword)
    // The third tap, after the two in previewed.
    await inviter.bindInviter()
    expect([standIn.toast(), await bindings()]).toEqual([text, []])
  })

  it('sends a 19-digit id as its text, and any other as a number', async () => {
    // Refusing the first binding keeps the dialog open, so that a second keyword can be tried in
    // it.
    await standIn.fail(BIND, { answer: { code: 400 } })
    const inviter = await previewed('LZX8000')
    await inviter.bindInviter()
    inviter.keyword = LONG_ID
    // A new keyword has no candidate yet, so this tap only looks it up and the count of bindings
    // stays at 1.
    await inviter.bindInviter()
    expect(await bindings()).toHaveLength(1)
    takeTime()
    await inviter.bindInviter()
    // As a number the long id would change: it lies far beyond 2^53, where neighbouring doubles
    // are 256 apart, and it is no multiple of 256.
    expect((await bindings()).map(({ newParentUserId }) => newParentUserId)).toEqual([10001, LONG_ID])
    expect(inviter.card?.fields?.[0]?.value).toBe(LONG_ID)
  })

  it('repeats a lost binding under its number, and the inviter finds the new member in their team', async () => {
    await standIn.fail(BIND, { drop: true, times: 3 })
    const inviter = await previewed('10002')
    await inviter.bindInviter()
    expect(standIn.toast()).toBe('邀请人绑定失败')
    // The preview and its number outlived the failure, so this tap needs no new lookup and repeats
    // the same binding.
    await inviter.bindInviter()
    expect([standIn.toast(), inviter.card?.name]).toEqual(['邀请人绑定成功', '周小满'])

    // Signed in as the inviter, whose team page must now list the new member first.
    await standIn.signIn(10002)
    const { records } = await granted(getTeamPage({ fansType: 1, pageNo: 1, pageSize: 20 }))
    expect(records[0]).toMatchObject({ nickname: '用户5678', effectiveType: 0 })
  })

  it('is told by the status when the backend refuses the number of a lost binding', async () => {
    // One tap meets both faults: the first answer is lost, and the repeat under the same number is
    // refused. Success can then only come from wasBoundBefore, which reloads the status and finds
    // the member bound.
    await standIn.fail(BIND, { drop: true })
    await standIn.fail(BIND, { answer: { code: 400, msg: '重复请求' } })
    const inviter = await previewed('10002')
    await inviter.bindInviter()
    expect([standIn.toast(), inviter.card?.name]).toEqual(['邀请人绑定成功', '周小满'])
  })

  // A conflict renews the number but keeps the candidate, so one more tap binds. An ineligible
  // inviter or an edit clears the preview, so one tap looks up and the next binds. After any other
  // refusal the retry carries the old number, which leaves 1 distinct number in two requests.
  it.each([
    { after: 'a conflict', code: 1004001012, taps: 1, numbers: 2 },
    { after: 'an ineligible inviter', code: 1004001019, taps: 2, numbers: 2 },
    { after: 'an edit, even one that is taken back', code: 400, edits: true, taps: 2, numbers: 2 },
    { after: 'any other refusal', code: 400, taps: 1, numbers: 1 },
  ])('has used $numbers request numbers after $after', async ({ code, edits, taps, numbers }) => {
    await standIn.fail(BIND, { answer: { code, msg: '不行' } })
    const inviter = await previewed('10001')
    await inviter.bindInviter()
    expect(standIn.toast()).toBe('不行')
    // Both edits happen in one go and end on the original text. Only a watcher that runs
    // synchronously notices them.
    if (edits) for (const keyword of ['1000', '10001']) inviter.keyword = keyword
    for (let tap = 0; tap < taps; tap++) {
      // Time passes after each tap, or the tap following a lookup would be taken for the rest of a
      // double tap.
      await inviter.bindInviter()
      takeTime()
    }
    expect(inviter.card?.name).toBe('林知夏')
    expect(new Set((await bindings()).map(({ requestId }) => requestId)).size).toBe(numbers)
  })

  it('stays possible when the member comes back to the open dialog and the status does not load', async () => {
    const inviter = await previewed('10001')
    // The refresh fails quietly and keeps the earlier status, and it leaves the preview alone.
    await standIn.fail(STATUS, { answer: { code: 500 } })
    await inviter.refresh()
    expect([inviter.canBind, inviter.preview.isEligible]).toEqual([true, true])
  })

  it('ends with the countdown, after which the platform’s inviter is shown', async () => {
    // Faked before the status is loaded, so that the deadline and the countdown's timers belong to
    // the clock moved below.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
    const inviter = await previewed('10001')
    expect(inviter.secondsLeft).toBe(72 * 3600)
    // Setting the time fires no timer; the further second lets the countdown wake and see that its
    // deadline has passed.
    vi.setSystemTime(Date.now() + 72 * 3_600_000)
    vi.advanceTimersByTime(1000)
    expect([inviter.canBind, inviter.isEntryVisible]).toEqual([false, false])
    // Waits for the status request that expire sent when the countdown ended.
    await standIn.settled()
    await inviter.openInviterEntry()
    expect(inviter.card?.name).toBe('许多多')
  })

  it('leaves nothing to the next member', async () => {
    const inviter = await previewed('10001')
    // Signing out ends the visit, which closes the dialog and clears both status and preview.
    await useUserStore().logout()
    expect([inviter.isDialogOpen, inviter.isEntryVisible, inviter.preview.candidate]).toEqual([false, false, undefined])
  })
})
