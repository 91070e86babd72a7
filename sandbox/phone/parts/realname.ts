import { handleEvents } from '../host'
import { presentSheet } from '../sheet'
import { claimAddresses, isAppInstalled, phoneOs, visitOtherApp } from './runtime'

type Payload = { certifyId?: string }

const SDK_CODE = { PASSED: 1000, CANCELLED: 1003 }

/** Resolves whether the user went through with it. The provider tells the backend so before the app hears of it. */
async function checkFace(title: string, wayOut: string, certifyId: unknown) {
  const isFinished = await presentSheet({ title, choices: { 完成核验: true, [wayOut]: false } })
  if (isFinished) await fetch('/__sandbox/finishFaceCheck', { method: 'POST', body: JSON.stringify({ certifyId }) })
  return isFinished
}

/** An Android host does these through its bridge only. */
const directOnAndroid = (work: (payload: Payload) => Promise<object>) => (payload: Payload, channel: string) =>
  phoneOs() === 'android' && channel === 'event' ? { success: false, code: 'DIRECT_REQUIRED' } : work(payload)

handleEvents({
  'realname.metaInfo': directOnAndroid(async () => ({
    success: true,
    metaInfo: JSON.stringify({ deviceType: phoneOs() }),
  })),
  'realname.verify': directOnAndroid(async ({ certifyId }) => ({
    success: true,
    sdkCode: (await checkFace('人脸核验', '取消', certifyId)) ? SDK_CODE.PASSED : SDK_CODE.CANCELLED,
    sdkSubCode: '',
  })),
})

claimAddresses(/^alipays:.*certifyId/i, link => {
  const ok = isAppInstalled('alipay')
  const certifyId = new URL(new URL(link).searchParams.get('url') ?? '').searchParams.get('certifyId')
  if (ok) void visitOtherApp(() => checkFace('支付宝实名认证', '不认证，返回 Voltara', certifyId))
  return { ok }
})
