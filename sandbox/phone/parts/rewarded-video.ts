// The host's video player. Like the real one it tells the backend how the video ended, and answers with what it heard.
import { localAddress } from '@/kit/address'
import type { RewardedStatusRecord } from '@/tamsel/api/app/rewarded-ad'
import type { RewardedShowRequest } from '@/tamsel/platform/rewarded-ad/player-state'
import type { VideoEnd } from '../../backend/app/rewarded-ad'
import { handleEvents, tellApp } from '../host'
import { element, presentSheet } from '../sheet'

const VIDEO = 'https://img.voltara.example/videos/orchard.mp4'
const SECONDS = 5

const ENDS = {
  WATCHED: { state: 'completed', code: 'REWARDED', ok: true },
  CLOSED_NO_REWARD: { state: 'skipped', code: 'CLOSED_NO_REWARD', ok: true, message: '视频未看完，没有获得奖励' },
  LOAD_FAILED: { state: 'failed', code: 'LOAD_FAILED', ok: false, message: '暂时没有可播放的视频，请稍后重试' },
  PLAY_FAILED: { state: 'failed', code: 'PLAY_FAILED', ok: false, message: '视频播放失败，请稍后重试' },
}

function playVideo() {
  const video = element(
    'video',
    'width: 100%; aspect-ratio: 4 / 3; object-fit: cover; border-radius: 10px; background: #000',
  )
  Object.assign(video, { src: localAddress(VIDEO), autoplay: true, muted: true, loop: true, playsInline: true })
  const clock = element('p', 'margin-top: 8px; color: #aab0c0')
  const showClock = (left: number) => {
    clock.textContent = left > 0 ? `还剩 ${left} 秒` : '已播放完毕'
    if (left > 0) setTimeout(showClock, 1000, left - 1)
  }
  showClock(SECONDS)
  return presentSheet<VideoEnd>({
    title: '激励视频',
    content: element('div', '', video, clock),
    choices: { 看完视频: 'WATCHED', 提前关闭: 'CLOSED_NO_REWARD', 加载失败: 'LOAD_FAILED', 播放失败: 'PLAY_FAILED' },
  })
}

async function reportToBackend(requestId: string, end: VideoEnd): Promise<RewardedStatusRecord | null> {
  const response = await fetch('/__sandbox/reportVideoEnd', {
    method: 'POST',
    body: JSON.stringify({ requestId, end }),
  })
  return response.json()
}

async function show(request: RewardedShowRequest) {
  const tell = (state: string, details?: object) => tellApp('ad.rewarded.state', { ...request, ...details, state })
  tell('loaded')
  tell('shown')
  const end = await playVideo()
  if (end === 'WATCHED') tell('verifying')

  const status = await reportToBackend(request.requestId, end).catch(() => null)
  const { state, ...outcome } = ENDS[end]
  const answer = { ...outcome, ...status, requestId: request.requestId, rewarded: end === 'WATCHED' }
  tell(state, answer)
  return answer
}

handleEvents({ 'ad.rewarded.prepare': () => ({ ok: true }), 'ad.rewarded.show': show })
