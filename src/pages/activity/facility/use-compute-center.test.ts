import { afterEach, describe, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { takeTime } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { getStorage, setStorage } from '@/kit/storage'
import { useUserStore } from '@/tamsel/stores/user'
import { activatedText, type FacilityCard } from './cards'
import { useComputeCenter } from './use-compute-center'

const ACTIVATE = '/energy/facility/activate'
const CHECK = '/energy/facility/condition-activation/check'
const RESUME_KEY = 'mrw_compute_center_realname_resume'

const backend = useStandIn()
const phone = useSimulatedPhone()

afterEach(() => {
  messages.questions = []
})

async function enter(memberId: number, kind?: FacilityCard['kind']) {
  await backend.signIn(memberId)
  await useUserStore().getInfo()
  const active = ref(true)
  const centre = inPage(() => useComputeCenter(() => active.value)).result
  await backend.settled()
  const card = centre.facilities.cards.find(each => each.kind === kind)
  if (card) centre.facilities.putOnStage(card)

  async function setActive(value: boolean) {
    active.value = value
    await backend.settled()
  }
  return { ...centre, active, setActive }
}

const computeOf = async (memberId: number) =>
  (await backend.control<{ compute: string }>('assets', { memberId })).compute

test('an iPhone has no host, and starts on the room', async () => {
  phone.set('os', 'ios')
  const { facilities } = await enter(10001)
  expect(facilities.cards.map(({ kind }) => kind)).toEqual(['ROOM', 'SMALL', 'MEDIUM', 'LARGE', 'GIANT'])
  expect([-1, 0].map(offset => facilities.cardAt(offset).kind)).toEqual(['GIANT', 'ROOM'])
})

test('only facilities with a rule stay on the carousel', async () => {
  const list = [{ typeCode: 'SMALL_ONE' }]
  await backend.fail('/energy/facility/rule/list', { answer: { code: 0, data: { list } } })
  const { facilities } = await enter(10001)
  expect([-1, 0, 1].map(offset => facilities.cardAt(offset).facilityTypeCode)).toEqual(Array(3).fill('SMALL_ONE'))
})

test.each([
  [
    { name: '超级算力机房', typeCode: 'SUPER_ROOM' },
    { name: '算力机房', typeCode: 'ROOM_2' },
  ],
  [{ typeCode: 'SUPER_ROOM' }, { typeCode: 'COMPUTE_ROOM' }],
])('a newer facility, %o, is not activated in place of %o', async (newer, room) => {
  const data = [newer, room].map(type => ({ ...type, activationMode: 'ASSET_INPUT' }))
  await backend.fail('/energy/facility/rule/list', { answer: { code: 0, data } })
  await backend.control('assets', { electricity: '100' })
  const { activateCurrentFacility } = await enter(10001, 'ROOM')
  await activateCurrentFacility()
  expect(await backend.calls(ACTIVATE)).toMatchObject([{ body: { facilityTypeCode: room.typeCode } }])
})

test('without the balances the panel offers the retry', async () => {
  await backend.fail('/energy/asset/account/list', { status: 500 })
  const { status, retry } = await enter(10001)
  expect(status.value).toBe('failed')
  await retry()
  expect(status.value).toBe('ready')
})

test('an answer that comes after leaving is dropped', async () => {
  const { facilities, active, setActive } = await enter(10002)
  await backend.control('setHostVideos', { memberId: 10002, count: 7 })
  const refresh = facilities.refreshFacilityPanel()
  active.value = false
  await refresh
  expect(facilities.videos.watched).toBe(3)
  await setActive(true)
  expect(facilities.videos.watched).toBe(7)
})

test('a facility that has expired can be activated anew while the centre is open', async () => {
  const { facilities, setActive } = await enter(10001, 'HOST')
  expect(activatedText(facilities.onStage)).toBe('1/10')
  await backend.control('stepTime', { ms: 70 * 86_400_000 })
  await setActive(false)
  await backend.signIn(10001)
  await setActive(true)
  expect(activatedText(facilities.onStage)).toBe('0/10')
})

describe('sealing compute', () => {
  test('asks first, finds what was sealed when the answer is lost, and seals once for two taps', async () => {
    const { facilities, isSealOpen, activateCurrentFacility } = await enter(10001, 'MEDIUM')
    await activateCurrentFacility()
    expect([isSealOpen.value, await computeOf(10001)]).toEqual([true, '3680.125'])

    await backend.fail(ACTIVATE, { drop: true })
    await activateCurrentFacility(true)
    expect([backend.toast(), facilities.onStage.activeCount]).toEqual(['中型算力中心解锁成功', 1])
    takeTime()
    await Promise.all([activateCurrentFacility(true), activateCurrentFacility(true)])
    expect([facilities.onStage.activeCount, await computeOf(10001)]).toEqual([2, '1680.125'])
    expect(facilities.position.name).toBe('顶级合伙人')
  })

  test('that the backend refuses unlocks nothing', async () => {
    const { facilities, activateCurrentFacility } = await enter(10001, 'MEDIUM')
    await backend.fail(ACTIVATE, { answer: { code: 1_015_000_000, msg: '可用算力不足' } })
    await activateCurrentFacility(true)
    expect([backend.toast(), facilities.onStage.activeCount]).toEqual(['可用算力不足', 0])
  })

  test('takes an answer without a code for a lost one', async () => {
    const { activateCurrentFacility } = await enter(10001, 'MEDIUM')
    await backend.fail(ACTIVATE, { answer: { msg: '网关繁忙' } })
    await activateCurrentFacility(true)
    await activateCurrentFacility(true)
    const [first, second] = await backend.calls(ACTIVATE)
    expect(second?.body).toEqual(first?.body)
  })

  test('counts, silently, a centre that is built after the member has left and come back', async () => {
    const { facilities, activateCurrentFacility, active } = await enter(10001, 'MEDIUM')
    await backend.fail(ACTIVATE, { answer: { code: 0, data: null }, delayMs: 300 })
    const sealing = activateCurrentFacility(true)
    active.value = false
    await Promise.resolve()
    active.value = true
    await sealing
    expect([facilities.onStage.activeCount, backend.toast()]).toEqual([1, undefined])
  })

  test('keeps a centre that a home asked for before does not know', async () => {
    const { facilities, activateCurrentFacility, active } = await enter(10001, 'MEDIUM')
    await backend.fail(ACTIVATE, { delayMs: 150 })
    const sealing = activateCurrentFacility(true)
    const data = { facilities: [{ facilityTypeName: '中型算力中心', activeCount: 0 }] }
    await backend.fail('/energy/facility/home', { answer: { code: 0, data }, delayMs: 400 })
    await backend.fail('/energy/facility/rule/list', { status: 500 })
    active.value = false
    await Promise.resolve()
    active.value = true
    await sealing
    await backend.settled()
    expect(facilities.onStage.activeCount).toBe(1)
  })

  test('asks whether a further centre is meant once a reload has shown the lost one', async () => {
    const { facilities, activateCurrentFacility } = await enter(10001, 'MEDIUM')
    await backend.fail(ACTIVATE, { drop: true, times: 3 })
    await activateCurrentFacility(true)
    await facilities.refreshFacilityPanel()

    const further = activateCurrentFacility(true)
    const question = await vi.waitUntil(() => messages.questions[0])
    expect([facilities.onStage.activeCount, question]).toMatchObject([
      1,
      { options: { content: '上次操作已成功，确定要再操作一次吗？' } },
    ])
    if (question?.kind === 'modal') question.confirm('')
    await further
    expect([facilities.onStage.activeCount, await computeOf(10001)]).toEqual([2, '1680.125'])
  })
})

describe('the condition check', () => {
  async function earnedHost(memberId = 10002) {
    await backend.control('setHostVideos', { memberId, count: 10 })
    return enter(memberId)
  }

  test.each([
    [{ code: 0, data: ' processing ' }, '激活处理中，请稍后查看'],
    [{ code: 0, data: null, status: 'ACTIVATED' }, '算力主机解锁成功'],
    [{ code: 0, data: { activationStatus: 'NO_PENDING', message: '没有待办' } }, '没有待办'],
    [{ code: 7, message: '活动已暂停' }, '活动已暂停'],
    [{ code: 7 }, '设施激活检查失败，请稍后重试'],
    [{ code: 7, msg: '请先实名' }, '需要实名认证'],
    [{ code: 0, data: { status: 'REALNAME_REQUIRED' } }, '需要实名认证'],
  ])('answered with %j says "%s"', async (answer, text) => {
    const { activateCurrentFacility } = await earnedHost()
    await backend.fail(CHECK, { answer })
    void activateCurrentFacility()
    await backend.settled()
    const [question] = messages.questions
    expect(question?.kind === 'modal' ? question.options.title : backend.toast()).toBe(text)
  })

  test('of an earlier stay ends silently, and the next one waits for it', async () => {
    const { activateCurrentFacility, active } = await earnedHost()
    await backend.fail(CHECK, { answer: { code: 7, msg: '请先实名' }, delayMs: 300 })
    const earlier = activateCurrentFacility()
    active.value = false
    await Promise.resolve()
    active.value = true
    await Promise.resolve()
    await Promise.all([earlier, activateCurrentFacility(), activateCurrentFacility()])
    expect([messages.questions, backend.toast()]).toEqual([[], '算力主机解锁成功'])
    expect(await backend.calls(CHECK)).toHaveLength(2)
  })

  test.each([
    ['goes on quietly', 'LARGE_COMPUTE_CENTER', false, 'LARGE', false],
    ['is kept for later when it fails', 'LARGE_COMPUTE_CENTER', true, 'LARGE', true],
    ['is forgotten for an unknown facility', 'SATELLITE', false, 'HOST', false],
  ])('that verification interrupted %s', async (_, facilityTypeCode, fails, onStage, isKept) => {
    setStorage(RESUME_KEY, { facilityTypeCode, memberId: 10002 })
    if (fails) await backend.fail(CHECK, { status: 500 })
    const { facilities } = await enter(10002)
    expect([facilities.onStage.kind, !!getStorage(RESUME_KEY)]).toEqual([onStage, isKept])
    expect(backend.toast()).toBe(fails ? '设施激活检查失败，请稍后重试' : undefined)
  })

  test('that verification interrupted waits for its own member', async () => {
    const waiting = { facilityTypeCode: 'COMPUTE_HOST', memberId: 10003 }
    setStorage(RESUME_KEY, waiting)
    await earnedHost(10002)
    expect([await backend.calls(CHECK), getStorage(RESUME_KEY)]).toEqual([[], waiting])
  })
})

test('no video is offered while its placement is off', async () => {
  await backend.control('setVideoPlacement', { enabled: false })
  await (await enter(10002)).watchFacilityVideo()
  expect(backend.toast()).toBe('激励视频暂不可用，请稍后重试')
})
