// Being opened by a mini program, and going to one. A plain browser can do neither, and a host may lack any of it.
import { hostObject } from '.'

export interface LaunchOptions {
  /** Who opened the app, and what it sent along. */
  referrerInfo?: { appId?: string; extraData?: Record<string, unknown> }
}

export interface MiniProgramTarget {
  appId: string
  path: string
  envVersion: string
}

type Answer = (result: { ok: boolean }) => void

/** `window.VoltaraLaunch` */
export interface HostLaunch {
  /** Of the app's start. */
  getLaunchOptions?(): LaunchOptions | undefined
  /** Of the last time that it was brought to the front. */
  getEnterOptions?(): LaunchOptions | undefined
  openMiniProgram?(target: MiniProgramTarget, answer: Answer): void
  /** Only a mini program can go back to the one that opened it. */
  returnToMiniProgram?(extraData: object, answer: Answer): void
}

const launch = () => hostObject<HostLaunch>('VoltaraLaunch')

/** What other apps have sent along, the latest first. */
export const referrerData = () =>
  (['getEnterOptions', 'getLaunchOptions'] as const).flatMap(call => {
    try {
      const extraData = launch()?.[call]?.()?.referrerInfo?.extraData
      return extraData ? [extraData] : []
    } catch (error) {
      console.warn(`[Launch] ${call} failed`, error)
      return []
    }
  })

const isDone = (send: (answer: Answer) => void) =>
  new Promise<{ ok: boolean }>(send).then(
    result => result?.ok === true,
    () => false,
  )

const refuse = (_input: unknown, answer: Answer) => answer({ ok: false })

/** Resolves whether it opened. */
export function openMiniProgram(target: MiniProgramTarget) {
  const host = launch()
  return isDone(answer => (host?.openMiniProgram ?? refuse).call(host, target, answer))
}

/** Resolves whether the user is back there. */
export function returnToMiniProgram(extraData: object) {
  const host = launch()
  return isDone(answer => (host?.returnToMiniProgram ?? refuse).call(host, extraData, answer))
}
