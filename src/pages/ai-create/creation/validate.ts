import { ThirdPartyApi } from '@/biz/studio/api'
import { type CreationForm, VOICE_PARAMETERS } from './form'
import { dialogueImages, filled, isEveryImagePaired } from './media-lists'
import { isVideoTask, type PosterTaskState, taskChannel } from './poster-task'
import type { CreationRules } from './rules'

export const VOICE_CONSENT_MISSING = '请先阅读并勾选声音使用须知'
export const MASK_MISSING = '请先涂抹要去除的区域'

type Check = [fails: unknown, text: string]

function taskChecks(rules: CreationRules, form: CreationForm, task: PosterTaskState): Check[] {
  const isVideo = isVideoTask(task.taskType)
  return [
    [!task.handoffToken, `${taskChannel(task)}任务交接已失效，请返回任务详情重新进入`],
    [task.completed, `${taskChannel(task)}任务素材已生成，请返回任务详情继续发布`],
    [isVideo && rules.activeMethod !== 'generateVideo', '请使用一句话创作视频生成视频号任务素材'],
    [!isVideo && rules.config.key !== 'xhsOneclick', '请使用AI图文爆款生成贴图号任务素材'],
    [!form.prompt.trim(), '任务提示词缺失，请返回任务详情重新进入'],
    [!isVideo && filled(form.images).length === 0, '任务图片缺失，请返回任务详情重新进入'],
  ]
}

function mediaChecks(rules: CreationRules, form: CreationForm): Check[] {
  const { config, hasField, minImages, imageSlots } = rules
  // The providers tell pictures apart by their place: a style picture behind an empty slot would become the product.
  const counted = rules.slotMode ? form.images.slice(0, minImages) : form.images
  const wanted = imageSlots.slice(0, minImages).join('、')
  const isOwnRecording = hasField('audio') && form.audioSource === 'upload' && form.audio
  return [
    [rules.isDialogueFeature && dialogueImages(form).length === 0, '请至少上传1张图片'],
    [rules.isDialogueFeature && !isEveryImagePaired(form), '图片和音频数量需要一一对应'],
    [hasField('image') && !rules.imageOptional && !form.image, `请${config.imageLabel || '上传图片'}`],
    [hasField('mask') && !form.maskUrl, MASK_MISSING],
    [filled(counted).length < minImages, wanted ? `请上传${wanted}` : `请至少上传${minImages}张参考图`],
    [rules.videoRequired && !form.video, '请上传视频'],
    [rules.audioRequired && !form.audio, `请${config.audioLabel || '上传音频'}`],
    [rules.audioConsentRequired && isOwnRecording && !form.voiceConsentAccepted, VOICE_CONSENT_MISSING],
  ]
}

function textChecks(rules: CreationRules, form: CreationForm): Check[] {
  const { hasField, isNoteLinkMode } = rules
  const needsPrompt = hasField('prompt') && rules.promptRequired && rules.config.key !== 'xhsOneclick'
  return [
    [hasField('text') && rules.textRequired && !form.text.trim(), '请输入配音文案'],
    [hasField('voiceId') && rules.voiceIdRequired && !form.voiceId, '请选择配音音色'],
    ...rules.textFields.map(
      ({ key, label, required }): Check => [required && !form.dynamicTextInputs[key]?.trim(), `请输入${label}`],
    ),
    [
      VOICE_PARAMETERS.some(({ field }) => hasField(field) && !Number.isFinite(Number(form[field]))),
      '请输入有效的声音参数',
    ],
    [needsPrompt && !form.prompt.trim(), isNoteLinkMode ? '请粘贴小红书链接' : '请输入提示词'],
    [isNoteLinkMode && !ThirdPartyApi.extractFirstHttpUrl(form.prompt), '请粘贴有效的小红书链接'],
  ]
}

/** The first thing that is wrong; the empty text for a complete form. */
export function validateCreationForm(rules: CreationRules, form: CreationForm, task?: PosterTaskState) {
  const checks = [
    ...(task?.active ? taskChecks(rules, form, task) : []),
    ...mediaChecks(rules, form),
    ...textChecks(rules, form),
  ]
  return checks.find(([fails]) => fails)?.[1] ?? ''
}
