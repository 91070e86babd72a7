import { computed, ref, shallowRef } from 'vue'
import type { Stroke } from '@/kit/drawing/strokes'
import { chooseImage } from '@/kit/media'
import { whileLoading } from '@/kit/messages'
import { toast } from '@/tamsel/helper/toast'
import { removeCachedImage } from '@/tamsel/platform/native-host/gallery'
import { chooseSource, fromPhone } from './choosing'
import { addImages, dialogueImages, MOST_PAIRS, roomForImages, setDialogueImages, withSlot } from './media-lists'
import { uploadCreationFile } from './upload'
import type { FormState } from './use-creation-form'
import type { CreationLogin } from './use-creation-login'

/** Where chosen pictures go: into `image`, into one slot of `images`, or to the end of that list. */
export type ImageTarget = { mode: 'single' | 'multi' } | { mode: 'slot'; slot: number }

const choosePictures = async (count: number) =>
  (await chooseImage({ count, sizeType: ['compressed', 'original'], sourceType: ['album', 'camera'] })).tempFiles.slice(
    0,
    count,
  )

/** All or nothing, one after another. */
async function uploadPictures(count: number) {
  const files = await choosePictures(count)
  async function upload() {
    const urls: string[] = []
    for (const { path } of files) urls.push(await uploadCreationFile(path))
    return urls
  }
  try {
    return await whileLoading('上传中', upload, { endsWithPage: true })
  } finally {
    for (const { path, nativeCached } of files) if (nativeCached) void removeCachedImage(path)
  }
}

export function usePictures({ form, rules, fill }: FormState, login: CreationLogin) {
  const imageAssetPickerOpen = ref(false)
  const target = shallowRef<ImageTarget>({ mode: 'multi' })
  /** Not reactive in depth: a stroke grows by sixty points a second. */
  const maskStrokes = shallowRef<Stroke[]>([])

  const imagePickLimit = computed(() => (target.value.mode === 'multi' ? roomForImages(rules.value, form.images) : 1))

  function resetMask() {
    form.maskUrl = ''
    maskStrokes.value = []
  }

  function place(urls: string[], imageLocalPath = '') {
    const [first = ''] = urls
    const to = target.value
    if (to.mode === 'slot') fill({ images: withSlot(rules.value, form.images, to.slot, first) })
    else if (to.mode === 'multi') fill({ images: addImages(rules.value, form.images, urls) })
    else {
      fill({ image: first, imageLocalPath })
      resetMask()
    }
  }

  /** The single picture's file is kept, for the mask editor to paint on. */
  async function uploadSingleImage() {
    const [file] = await choosePictures(1)
    if (file) place([await uploadCreationFile(file.path)], file.path)
  }

  async function uploadMultiImages() {
    if (imagePickLimit.value === 0) return toast(`最多上传 ${rules.value.maxImages} 张`)
    const urls = await uploadPictures(imagePickLimit.value)
    if (urls.length > 0) place(urls)
  }

  function chooseImageSource(to: ImageTarget) {
    target.value = to
    return chooseSource(login, {
      library: () => {
        imageAssetPickerOpen.value = true
      },
      phone: to.mode === 'single' ? uploadSingleImage : uploadMultiImages,
    })
  }

  const uploadDialogueImages = () =>
    fromPhone(login, async () => {
      const room = MOST_PAIRS - dialogueImages(form).length
      if (room > 0) setDialogueImages(form, [...dialogueImages(form), ...(await uploadPictures(room))])
    })

  return {
    imageAssetPickerOpen,
    imagePickLimit,
    maskStrokes,
    resetMask,
    place,
    chooseImageSource,
    uploadDialogueImages,
  }
}
