import { onScopeDispose, reactive, ref } from 'vue'
import { type PosterTaskHandoff, ThirdPartyApi } from '@/biz/studio/api'
import { AIGC_STATUS } from '@/biz/studio/api/records'
import { openWork, WORKS_PAGE } from '@/biz/studio/work-list'
import { openMiniProgram, returnToMiniProgram } from '@/kit/host/launch'
import { type ModalOptions, showModal } from '@/kit/messages'
import { offerStorage, peekStorage, removeStorage } from '@/kit/storage'
import { errorText } from '@/tamsel/helper/error'
import { unique } from '@/tamsel/helper/list'
import type { Id } from '@/tamsel/request'
import { backOr, openPage } from '@/tamsel/router'
import { AI_HOME_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'
import { textsOf } from './model-options'
import {
  defaultTaskPrompt,
  invalidDialog,
  isLoginError,
  isVideoTask,
  resultDialog,
  returnPathOf,
  TASK_SOURCE,
  taskChannel,
  taskFeature,
  taskOfQuery,
  withHandoff,
} from './poster-task'
import { boughtMaterial, followTask, makeTaskPictures, makeTaskVideo } from './task-orders'
import type { FormState } from './use-creation-form'
import type { CreationLogin } from './use-creation-login'

const LOGIN_RETURN_KEY = 'poster_task_ai_create_login_return_v1'
const GUIDE_HIDDEN_KEY = 'poster_task_ai_create_guide_v1_hidden'

const leaveCreationPage = () => backOr(AI_HOME_PAGE)

export function usePosterTask({ form, rules, fill }: FormState, login: CreationLogin) {
  const { query } = rules.value
  const user = useUserStore()
  const task = reactive(taskOfQuery(query))
  const posterGuideVisible = ref(false)
  let isTaken = false
  let hasLeft = false

  function promptPosterTaskLogin() {
    const { taskType, taskId, enrollId } = task
    const taskQuery = { taskType, taskId, enrollId, ...query, feature: query.feature || taskFeature(taskType) }
    offerStorage(LOGIN_RETURN_KEY, JSON.stringify(taskQuery))
    login.detour('请先登录TavAI，登录后继续任务', taskQuery, 350)
  }

  async function returnToTask() {
    if (await returnToMiniProgram({ source: TASK_SOURCE, enrollId: task.enrollId })) return
    const target = { appId: task.returnAppId, path: returnPathOf(task), envVersion: task.returnEnvVersion }
    if (!task.taskId || !(await openMiniProgram(target))) await leaveCreationPage()
  }

  /** The work goes on when the member leaves, but its dialog has no place on another page. */
  function offerReturn(dialog: ModalOptions) {
    if (hasLeft) return
    void showModal({ ...dialog, confirmText: '返回任务' }).then(({ confirm }) => (confirm ? returnToTask() : undefined))
  }

  /** For a member who has declined to return before the material is made. */
  function showProgress(workId?: Id) {
    if (hasLeft) return
    if (workId) openWork(workId)
    else void openPage(WORKS_PAGE)
  }

  function fillFrom({ prompt, generatedImageUrls, taskImageUrls }: PosterTaskHandoff) {
    const { hasField, maxImages } = rules.value
    const pictures = unique([generatedImageUrls, taskImageUrls].flatMap(textsOf))
    if (hasField('prompt')) fill({ prompt: prompt || defaultTaskPrompt(task) })
    if (hasField('images')) fill({ images: pictures.slice(0, maxImages) })
    if (hasField('image')) fill({ image: pictures[0] ?? form.image })
  }

  function takeOver(handoff: PosterTaskHandoff | null) {
    if (!handoff?.enrollId) return offerReturn(invalidDialog(task, `未获取到${taskChannel(task)}任务信息`))
    isTaken = true
    Object.assign(task, withHandoff(task, handoff))
    followTask(task, handoff)
    if (task.completed) return offerReturn(resultDialog(task, handoff))
    fillFrom(handoff)
    removeStorage(LOGIN_RETURN_KEY)
    if (handoff.aigcStatus === AIGC_STATUS.generating) return offerReturn(resultDialog(task, handoff))
    posterGuideVisible.value = !peekStorage(GUIDE_HIDDEN_KEY)
  }

  async function loadHandoff() {
    user.followOtherTabs()
    if (!user.isLogin) return promptPosterTaskLogin()
    await ThirdPartyApi.getPosterTaskAiHandoffContext({ handoffToken: task.handoffToken }).then(takeOver, error =>
      isLoginError(error) ? promptPosterTaskLogin() : offerReturn(invalidDialog(task, errorText(error, ''))),
    )
  }

  /** Resolves whether the form was one of the two that a task is made with. */
  async function submitForTask() {
    const { activeMethod } = rules.value
    const makesVideo = isVideoTask(task.taskType) && activeMethod === 'generateVideo'
    if (!task.active || !(makesVideo || activeMethod === 'xhsOneclick')) return false
    const wasLate = boughtMaterial(task)?.isLate
    const result = await (makesVideo ? makeTaskVideo(task, rules.value, form) : makeTaskPictures(task, form))
    task.completed = result?.aigcStatus === AIGC_STATUS.generated
    const late = wasLate && boughtMaterial(task)
    if (late) showProgress(late.aiOrderId)
    else offerReturn(resultDialog(task, result ?? {}))
    return true
  }

  function closeGuide({ forGood = false } = {}) {
    if (forGood) offerStorage(GUIDE_HIDDEN_KEY, '1')
    posterGuideVisible.value = false
  }

  onScopeDispose(() => {
    hasLeft = true
  })

  return {
    task,
    isTaken: () => isTaken,
    posterGuideVisible,
    closeGuide,
    loadHandoff,
    promptPosterTaskLogin,
    submitForTask,
  }
}

export type PosterTask = ReturnType<typeof usePosterTask>
