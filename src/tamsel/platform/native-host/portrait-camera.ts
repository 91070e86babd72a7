// The Android host's own camera, which faces the user.
import { KitError } from '@/kit/error'
import { chosenMedia } from '@/kit/media'
import { textOf } from '@/tamsel/helper/text'
import { callDirectBridge } from './bridge'
import { type MediaJob, resultOfJob } from './gallery'
import { newMediaRequestId, toChosenFiles } from './media-values'

const CAMERA: MediaJob = { notOpened: '无法打开系统相机，请重试', noChannel: '相机结果通道不可用，请更新 App' }

/** The photo is a copy in the app's cache: remove it with `removeCachedImage` after use. */
export async function openPortraitCamera() {
  const requestId = newMediaRequestId('portrait-')
  const started = await callDirectBridge('startPortraitCamera', requestId)
  const result = await resultOfJob(CAMERA, started, () => callDirectBridge('pollPortraitCamera', requestId))
  const files = result?.ok ? toChosenFiles(result) : []
  if (files.length > 0) return chosenMedia(files)
  throw Object.assign(new Error(textOf(result?.message) || '相机拍摄失败，请重试'), {
    code: result?.code,
    errMsg: result?.code === 'CAMERA_CANCELLED' ? new KitError('chooseImage', 'cancel').errMsg : undefined,
  })
}
