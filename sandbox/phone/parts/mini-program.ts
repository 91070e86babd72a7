// A mini program's container: its consents, its capsule, its updates and its chat. Its payment is in payment.ts.
import type { GrantedScopes, MiniProgramContainer, Scope, UpdateManager } from '@/kit/host/mini-program'
import { provideHostObject } from '../host'
import { recall, remember } from '../memory'
import { MINI_PROGRAMS, playedMiniProgram } from '../platform'
import { answerLater, answerNow } from '../script'
import { element, presentSheet } from '../sheet'
import { copyToCache } from './gallery'
import { acceptTransfer, payInContainer } from './payment'
import { menuButtonRect } from './runtime'

const ALLOW_OR_NOT = { 允许: true, 拒绝: false }

/** The backend reads the number out of the code. The first is member 10001's, the second nobody's. */
const NUMBERS = { '138****8000': '13800138000', '139****0077': '13900000077', 不允许: '' }

const scopes = () => recall<GrantedScopes>('scopes', {})

async function askForScope(scope: Scope, title: string) {
  const ok = await presentSheet({ title, text: '保存图片到你的相册', choices: ALLOW_OR_NOT })
  remember('scopes', { ...scopes(), [scope]: ok })
  return { ok }
}

/** A scope is asked for once; after a refusal only the settings can allow it. */
const authorize = (scope: Scope) =>
  scope in scopes() ? { ok: Boolean(scopes()[scope]) } : askForScope(scope, 'Voltara 申请')

async function grantPhoneNumber() {
  const mobile = await presentSheet({ title: '申请获取并验证你的手机号', choices: NUMBERS })
  return mobile
    ? { errMsg: 'getPhoneNumber:ok', code: `${mobile}.${Date.now()}` }
    : { errMsg: 'getPhoneNumber:fail user deny' }
}

async function chooseAvatar() {
  const isChosen = await presentSheet({ title: '选择头像', choices: { 用微信头像: true, 取消: false } })
  return isChosen ? { avatarPath: (await copyToCache('avatars/panda.webp')).path } : {}
}

const KEPT_ADDRESS = {
  name: '周晓',
  mobile: '13800000021',
  province: '浙江省',
  city: '杭州市',
  district: '西湖区',
  detail: '桂语路 90 号 3 幢 501',
}

export async function chooseKeptAddress() {
  const text = Object.values(KEPT_ADDRESS).join(' ')
  const isChosen = await presentSheet({ title: '微信收货地址', text, choices: { 使用这个地址: true, 取消: false } })
  return isChosen ? KEPT_ADDRESS : undefined
}

const show = (title: string, text = '') => void presentSheet({ title, text, choices: { '返回 Voltara': true } })

/** `remember('miniProgramUpdate', true)` makes a new version wait. */
const updateManager: UpdateManager = {
  onCheckForUpdate: listener => listener({ hasUpdate: recall('miniProgramUpdate', false) }),
  onUpdateReady: listener => listener(),
  applyUpdate() {
    remember('miniProgramUpdate', false)
    location.reload()
  },
}

provideHostObject<MiniProgramContainer>(
  'VoltaraMiniProgram',
  {
    setWindow: settings => answerNow('setWindow', settings, () => {}),
    getSetting: reply => answerLater('getSetting', undefined, reply, scopes),
    authorize: (scope, reply) => answerLater('authorize', scope, reply, () => authorize(scope)),
    openSetting: reply =>
      answerLater('openSetting', undefined, reply, () =>
        askForScope('scope.writePhotosAlbum', '小程序设置').then(scopes),
      ),
    getPhoneNumber: reply => answerLater('getPhoneNumber', undefined, reply, grantPhoneNumber),
    chooseAvatar: reply => answerLater('chooseAvatar', undefined, reply, chooseAvatar),
    requestSubscribeMessage: (ids, reply) =>
      answerLater('requestSubscribeMessage', ids, reply, async () => ({
        ok: await presentSheet({ title: 'Voltara 申请向你发送消息', choices: ALLOW_OR_NOT }),
      })),
    requestPayment: (order, reply) => answerLater('requestPayment', order, reply, () => payInContainer(order)),
    requestMerchantTransfer: (transfer, reply) =>
      answerLater('requestMerchantTransfer', transfer, reply, async () => ({
        errMsg: `requestMerchantTransfer:${(await acceptTransfer(transfer)) === 'ok' ? 'ok' : 'fail cancel'}`,
      })),
    chooseAddress: reply =>
      answerLater('chooseAddress', undefined, reply, async () => {
        const address = await chooseKeptAddress()
        return { ...address, errMsg: `chooseAddress:${address ? 'ok' : 'fail cancel'}` }
      }),
    share: card => answerNow('share', card, () => show('发送给微信好友', `${card.title}\n${card.path}`)),
    openContact: () => answerNow('openContact', undefined, () => show('小程序客服会话')),
    getUpdateManager: () => updateManager,
  },
  MINI_PROGRAMS,
)

/** Only a picture, so that a developer sees what the pages have to keep clear of. */
function drawCapsule() {
  const { top, left, width, height } = menuButtonRect()
  const capsule = element(
    'div',
    `position: fixed; z-index: 3000; top: ${top}px; left: calc(max(0px, 50% - 240px) + ${left}px); width: ${width}px;
    border: 1px solid #0002; border-radius: ${height}px; background: #fffa; color: #111;
    font: 15px/${height - 2}px sans-serif; text-align: center; white-space: pre; pointer-events: none`,
  )
  capsule.attachShadow({ mode: 'closed' }).append('•••     ◉')
  document.body.append(capsule)
}

if (playedMiniProgram()) drawCapsule()
