// The form's video and sounds.
import { reactive, ref } from 'vue'
import type { AiAsset } from '@/biz/studio/assets'
import { chooseAudio, chooseVideo } from '@/kit/media/recordings'
import { toast } from '@/tamsel/helper/toast'
import { chooseSource, LOGIN_TO_CHOOSE } from './choosing'
import { type AudioSource, NO_AUDIO } from './form'
import type { VoiceAsset } from './library'
import { dialogueAudios, setDialogueAudios } from './media-lists'
import { uploadAndRemove } from './upload'
import type { FormState } from './use-creation-form'
import type { CreationLogin } from './use-creation-login'
import { VOICE_CONSENT_MISSING } from './validate'

const LONGEST_VIDEO_S = 60

export function useRecordings({ form, rules, fill }: FormState, login: CreationLogin, scheduleEstimate: () => void) {
  /** `slot` is the dialogue pair that a sound is chosen for. */
  const finishedPicker = reactive({
    isOpen: false,
    kind: 'video' as 'video' | 'audio',
    slot: undefined as number | undefined,
  })
  const voicePickerVisible = ref(false)

  function openFinishedAssetPicker(kind: 'video' | 'audio', slot?: number) {
    if (!login.requireCreationLogin(LOGIN_TO_CHOOSE)) Object.assign(finishedPicker, { isOpen: true, kind, slot })
  }

  function setPairAudio(slot: number, url: string) {
    const audios = dialogueAudios(form)
    audios[slot] = url
    setDialogueAudios(form, audios)
  }

  function pickFinishedAsset({ id = '', mediaUrl, assetName }: AiAsset) {
    const { kind, slot } = finishedPicker
    if (kind === 'video') form.video = mediaUrl
    else if (slot !== undefined) setPairAudio(slot, mediaUrl)
    else fill({ audioSource: 'library', audio: mediaUrl, audioAssetId: id, audioAssetName: assetName || '音频成品' })
    finishedPicker.isOpen = false
    scheduleEstimate()
  }

  async function uploadVideo() {
    const { path } = await chooseVideo({ maxDuration: LONGEST_VIDEO_S })
    form.video = await uploadAndRemove(path)
  }

  async function uploadAudio(slot?: number) {
    if (rules.value.audioConsentRequired && !form.voiceConsentAccepted) return toast(VOICE_CONSENT_MISSING)
    const audio = await uploadAndRemove((await chooseAudio()).path)
    fill({ audioSource: 'upload', audioAssetId: '', audioAssetName: '' })
    if (slot === undefined) form.audio = audio
    else setPairAudio(slot, audio)
  }

  function switchAudioSource(audioSource: AudioSource) {
    if (audioSource !== 'upload' && login.requireCreationLogin('请先登录后选择声音素材')) return
    fill({ audioSource, ...NO_AUDIO })
    if (audioSource === 'library') openFinishedAssetPicker('audio')
  }

  function openVoicePicker() {
    voicePickerVisible.value = !login.requireCreationLogin('请先登录后选择声音资产')
  }

  function pickVoiceAsset({ id, audioUrl, assetName }: VoiceAsset) {
    if (!audioUrl) return toast('该声音暂无音频文件')
    fill({ audioSource: 'asset', audio: audioUrl, audioAssetId: id, audioAssetName: assetName || '数字声音' })
    voicePickerVisible.value = false
  }

  function createVoice() {
    if (login.requireCreationLogin('请先登录后创建声音')) return
    voicePickerVisible.value = false
    toast('该功能暂未开放')
  }

  return {
    finishedPicker,
    voicePickerVisible,
    chooseCreationVideo: () =>
      chooseSource(login, { library: () => openFinishedAssetPicker('video'), phone: uploadVideo }),
    chooseCreationAudio: (slot?: number) =>
      chooseSource(login, { library: () => openFinishedAssetPicker('audio', slot), phone: () => uploadAudio(slot) }),
    openFinishedAssetPicker,
    pickFinishedAsset,
    switchAudioSource,
    openVoicePicker,
    pickVoiceAsset,
    createVoice,
  }
}
