// What only a mini program's container can do. Anywhere else there is none, and each call answers that it failed.
import { hostObject } from '.'
import { answerOfSdk } from './abandoned'

export type Scope = 'scope.writePhotosAlbum'
export type GrantedScopes = Partial<Record<Scope, boolean>>

/** An `errMsg` of "getPhoneNumber:ok" comes with a code, which the backend trades for the number. */
export interface PhoneNumberGrant {
  errMsg: string
  code?: string
}

/** A later listener takes the place of an earlier one, and hears at once what has happened already. */
export interface UpdateManager {
  onCheckForUpdate(listener: (result: { hasUpdate: boolean }) => void): void
  onUpdateReady(listener: () => void): void
  /** Restarts the mini program in its new version. */
  applyUpdate(): void
}

export interface SharedCard {
  /** A page of the mini program, with its query. */
  path: string
  title: string
  imageUrl: string
}

/** The order as the backend has signed it. */
export interface WechatPayOrder {
  timeStamp: string
  nonceStr: string
  package: string
  signType: string
  paySign: string
}

/** Money that a merchant has sent, and that waits for its receiver's confirmation in WeChat. */
export interface MerchantTransfer {
  mchId: string
  package: string
}

/** An `errMsg` of "requestPayment:ok" is success. */
export interface ContainerPayAnswer {
  errMsg?: string
  errCode?: number | string
  permissionMsg?: string
  detail?: unknown
}

/** One of the addresses that a user keeps in WeChat. */
export type WechatAddress = Partial<Record<'name' | 'mobile' | 'province' | 'city' | 'district' | 'detail', string>>

type Answer<Result> = (result: Result) => void

/** `window.VoltaraMiniProgram` */
export interface MiniProgramContainer {
  /** How the container draws its own bar and window around the page that shows. */
  setWindow(settings: Record<string, string>): void
  getSetting(answer: Answer<GrantedScopes>): void
  authorize(scope: Scope, answer: Answer<{ ok: boolean }>): void
  openSetting?(answer: Answer<GrantedScopes>): void
  getPhoneNumber(answer: Answer<PhoneNumberGrant>): void
  chooseAvatar(answer: Answer<{ avatarPath?: string }>): void
  requestSubscribeMessage(templateIds: string[], answer: Answer<{ ok: boolean }>): void
  requestPayment(order: WechatPayOrder, answer: Answer<ContainerPayAnswer>): void
  /** WeChat's container only. */
  requestMerchantTransfer?(transfer: MerchantTransfer, answer: Answer<ContainerPayAnswer>): void
  /** WeChat's container only. An `errMsg` of "chooseAddress:ok" comes with the address. */
  chooseAddress?(answer: Answer<WechatAddress & { errMsg: string }>): void
  share(card: SharedCard): void
  /** Opens the platform's own customer-service chat. */
  openContact(): void
  getUpdateManager?(): UpdateManager
}

export const container = () => hostObject<MiniProgramContainer>('VoltaraMiniProgram')

function ask<Result>(withoutContainer: Result, send: (host: MiniProgramContainer, answer: Answer<Result>) => void) {
  const host = container()
  return new Promise<Result>(answer => (host ? send(host, answer) : answer(withoutContainer)))
}

export const getPhoneNumber = () =>
  ask<PhoneNumberGrant>({ errMsg: 'getPhoneNumber:fail no container' }, (host, answer) => host.getPhoneNumber(answer))

export const isPhoneNumberGranted = ({ errMsg }: PhoneNumberGrant) => errMsg === 'getPhoneNumber:ok'

/** The path of the picture; nothing when the user chose none. */
export const chooseAvatar = async () =>
  (await ask<{ avatarPath?: string }>({}, (host, answer) => host.chooseAvatar(answer))).avatarPath

/** Whether the user has allowed it, before or now that they are asked. */
export async function requestScope(scope: Scope) {
  const granted = await ask<GrantedScopes>({}, (host, answer) => host.getSetting(answer))
  return granted[scope] || (await ask({ ok: false }, (host, answer) => host.authorize(scope, answer))).ok
}

/** Shows the mini program's settings, and resolves what is allowed when the user comes back. */
export const openSetting = () =>
  ask<GrantedScopes>({}, (host, answer) => (host.openSetting ? host.openSetting(answer) : answer({})))

export const requestSubscribeMessage = async (templateIds: string[]) =>
  (await ask({ ok: false }, (host, answer) => host.requestSubscribeMessage(templateIds, answer))).ok

export const requestContainerPayment = (order: WechatPayOrder) =>
  answerOfSdk(
    ask<ContainerPayAnswer>({ errMsg: 'requestPayment:fail no container' }, (host, answer) =>
      host.requestPayment(order, answer),
    ),
  )
