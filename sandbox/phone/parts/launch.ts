// `remember('launchOptions', { referrerInfo: { extraData } })`, or "enterOptions", plays a start from another app.
import type { HostLaunch, LaunchOptions } from '@/kit/host/launch'
import { provideHostObject } from '../host'
import { recall } from '../memory'
import { HOSTED, playedMiniProgram } from '../platform'
import { answerLater, answerNow } from '../script'
import { presentSheet } from '../sheet'

function arrive(title: string, text: string) {
  void presentSheet({ title, text, choices: { '返回 Voltara': true } })
  return { ok: true }
}

const returnToMiniProgram: HostLaunch['returnToMiniProgram'] = (extraData, reply) =>
  answerLater('returnToMiniProgram', extraData, reply, () => arrive('已返回小程序', JSON.stringify(extraData)))

provideHostObject<HostLaunch>(
  'VoltaraLaunch',
  {
    getLaunchOptions: () => answerNow('getLaunchOptions', undefined, () => recall<LaunchOptions>('launchOptions', {})),
    getEnterOptions: () => answerNow('getEnterOptions', undefined, () => recall<LaunchOptions>('enterOptions', {})),
    openMiniProgram: (target, reply) =>
      answerLater('openMiniProgram', target, reply, () => arrive('已打开小程序', `${target.appId}\n${target.path}`)),
    get returnToMiniProgram() {
      return playedMiniProgram() && returnToMiniProgram
    },
  },
  HOSTED,
)
