// From the phone's camera or album to an uploaded picture.
import { getAppAuthorizeSetting } from '@/kit/device'
import { isCancellation } from '@/kit/error'
import { fileNameOf } from '@/kit/files'
import { isAndroidHost } from '@/kit/host'
import { openAppSettings, requestAndroidPermissions } from '@/kit/host/permissions'
import { type ChosenMedia, chooseImage, type MediaSource } from '@/kit/media'
import { showModal } from '@/kit/messages'
import { NoTicketError, uploadToPresignedUrl } from '@/tamsel/components/s-uploader/choose-and-upload-file'
import { errorText } from '@/tamsel/helper/error'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { pickPortraitImages, removeCachedImage } from '@/tamsel/platform/native-host/gallery'
import { openPortraitCamera } from '@/tamsel/platform/native-host/portrait-camera'

const CAMERA_PERMISSION = 'android.permission.CAMERA'

class CameraDeniedError extends Error {
  constructor(readonly isPermanent: boolean) {
    super(isPermanent ? 'camera-permanently-denied' : 'camera-denied')
  }
}

/** Anywhere but on Android the chooser asks by itself. */
async function requestCameraPermission() {
  if (!isAndroidHost() || (await getAppAuthorizeSetting()).cameraAuthorized === 'authorized') return
  const { granted, deniedAlways } = await requestAndroidPermissions([CAMERA_PERMISSION])
  if (!granted.includes(CAMERA_PERMISSION)) throw new CameraDeniedError(deniedAlways.includes(CAMERA_PERMISSION))
}

const firstChosenFilePath = ({ tempFilePaths, tempFiles }: ChosenMedia) =>
  textOf(firstPresent(tempFilePaths[0], tempFiles[0]?.path))

async function chooseAvatarImage(source: MediaSource) {
  const nativeCached = isAndroidHost()
  const chooseInHost = source === 'camera' ? openPortraitCamera : pickPortraitImages
  const chosen = await (nativeCached
    ? chooseInHost()
    : chooseImage({ count: 1, sizeType: ['compressed'], sourceType: [source] }))
  return { path: firstChosenFilePath(chosen), nativeCached }
}

interface AvatarSteps {
  onChosen(path: string): void
  onUploadProgress(percent: number): void
}

/** Resolves the address of the uploaded picture. What it rejects with is for `explainAvatarFailure`. */
export async function runAvatarPipeline(source: MediaSource, { onChosen, onUploadProgress }: AvatarSteps) {
  if (source === 'camera') await requestCameraPermission()
  const { path, nativeCached } = await chooseAvatarImage(source)
  if (!path) throw new Error('未获取到图片文件')
  onChosen(path)
  try {
    const tempFiles = [{ path, type: 'image/jpeg', name: fileNameOf(path) }]
    const [uploaded] = await uploadToPresignedUrl({ tempFiles }, { directory: '', onUploadProgress })
    if (!uploaded?.url) throw new Error('头像上传失败')
    return uploaded.url
  } finally {
    if (nativeCached) void removeCachedImage(path)
  }
}

async function offerSettings() {
  const content = '相机权限已被永久拒绝，请在系统设置中允许后重试。'
  if ((await showModal({ title: '需要相机权限', content, confirmText: '去设置' })).confirm) openAppSettings()
}

export function explainAvatarFailure(error: unknown) {
  if (error instanceof CameraDeniedError)
    return error.isPermanent ? void offerSettings() : toast('未获得相机权限，请允许后重试')
  const isCancelled = isCancellation(error) || (error instanceof Error && /cancel/i.test(error.message))
  if (!isCancelled && !(error instanceof NoTicketError)) toast(errorText(error, '头像处理失败，请重试'))
}
