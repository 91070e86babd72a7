/*
 * Runs the profile editor and the avatar camera against a simulated backend and phone. The
 * nickname rules are called directly, while loading, saving and sign-out go through useProfile
 * mounted in a page by openProfile, which returns once the backend has settled. Faults are planted
 * on a path just before the step that should meet them. The camera tests need no page: they run
 * the pipeline with silent callbacks and read the toast or the question that explainAvatarFailure
 * leaves.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { useUserStore } from '@/tamsel/stores/user'
import { explainAvatarFailure, runAvatarPipeline } from './avatar'
import { validateNickname } from './profile'
import { useProfile } from './use-profile'

const backend = useStandIn()
const phone = useSimulatedPhone()
const [GET, UPDATE] = ['/member/user/get', '/member/user/update']

async function openProfile() {
  await backend.signIn()
  const { result } = inPage(useProfile)
  await backend.settled()
  return result
}

// The fox takes two UTF-16 units, so thirty of them have a length of 60 and pass only because code
// points are counted.
test.each([
  ['\t知夏 ', '知夏'],
  ['🦊'.repeat(30), '🦊'.repeat(30)],
])('the nickname %j is sent as %j', (typed, sent) => expect(validateNickname(typed)).toBe(sent))

// A tab at the edge is trimmed away, as in the cases above, but one between two characters
// survives trimming and is refused.
test.each([
  [' ', '请输入昵称'],
  ['夏'.repeat(31), '昵称不能超过30个字符'],
  ['知\t夏', '昵称不能包含控制字符'],
  ['知\u0085夏', '昵称不能包含控制字符'],
])('the nickname %j is refused', (typed, words) => expect(() => validateNickname(typed)).toThrow(words))

test('nothing is saved over a record that has not loaded', async () => {
  // Planted before the page opens, so the record does not become ready and the save throws before
  // updateUser is called.
  await backend.fail(GET, { status: 500 })
  const { draft, saveProfile } = await openProfile()
  draft.nickname = '新名字'
  await saveProfile()
  expect(backend.toast()).toBe('个人资料加载失败，请重试')
  expect(await backend.calls(UPDATE)).toEqual([])
})

test.each([
  [UPDATE, { answer: { code: 400, msg: '昵称已被使用' } }, '昵称已被使用'],
  [UPDATE, { status: 500 }, '个人资料保存失败'],
  [GET, { status: 500 }, '资料已保存，但刷新失败，请稍后重试'],
])('a save that meets a fault of %s keeps the draft', async (path, fault, words) => {
  const { draft, saveProfile } = await openProfile()
  draft.nickname = '新名字'
  // The page has loaded by now, so a fault of GET meets the second read, the one that follows a
  // successful update.
  await backend.fail(path, fault)
  await saveProfile()
  expect([backend.toast(), draft.nickname]).toEqual([words, '新名字'])
})

test('a draft goes with its member', async () => {
  const { draft } = await openProfile()
  expect(draft.nickname).toBe('林知夏')
  useUserStore().logout()
  await nextTick()
  expect(draft).toEqual({ nickname: '', avatar: '', sex: 0 })
})

const takePhoto = () =>
  runAvatarPipeline('camera', { onChosen() {}, onUploadProgress() {} }).catch(explainAvatarFailure)
const ready = (result: object) => ({ found: true, ready: true, result })

// A camera that does not start is not polled, hence no second answer in the first row. Cancelling
// is the member's own choice and brings no toast.
test.each([
  [{ ok: false }, undefined, '无法打开系统相机，请重试'],
  [{ ok: true }, { found: false }, '相机结果通道不可用，请更新 App'],
  [{ ok: true }, ready({ ok: true }), '相机拍摄失败，请重试'],
  [{ ok: true }, ready({ code: 'CAMERA_CANCELLED', message: '已取消' }), undefined],
])('a camera that answers %j and then %j says %s', async (started, polled, words) => {
  phone.set('permissions', { cameraAuthorized: 'authorized' })
  phone.script('startPortraitCamera', { answer: JSON.stringify(started) })
  phone.script('pollPortraitCamera', { answer: JSON.stringify(polled) })
  await takePhoto()
  expect(backend.toast()).toBe(words)
})

test('a refused camera permission is explained, and one refused for good leads to the settings', async () => {
  phone.set('permissions', { cameraAuthorized: 'not determined' })
  phone.script('requestPermissions', { answer: { granted: [], deniedAlways: [] }, times: 1 })
  await takePhoto()
  expect(backend.toast()).toBe('未获得相机权限，请允许后重试')

  phone.set('permissions', { cameraAuthorized: 'denied' })
  await takePhoto()
  expect(messages.questions).toMatchObject([{ options: { title: '需要相机权限', confirmText: '去设置' } }])
  // Neither pass may reach the camera, as permission was missing both times.
  expect(phone.calls('startPortraitCamera')).toEqual([])
})
