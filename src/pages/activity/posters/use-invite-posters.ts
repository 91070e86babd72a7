import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import {
  askForPosters,
  type InvitePosterConfig,
  normalizePosterConfig,
  posterTerminalKind,
} from '@/biz/invite/poster-config'
import { setClipboardText } from '@/kit/clipboard'
import { whileLoading } from '@/kit/messages'
import { useAction } from '@/tamsel/composables/use-action'
import { useVisit } from '@/tamsel/composables/use-visit'
import { toast } from '@/tamsel/helper/toast'
import { platformName } from '@/tamsel/platform/name'
import { answerOf, messageOf } from '@/tamsel/request'
import { createPosterAdapter } from './adapter'
import { type PosterFailure, reportLinkCopyError, reportPosterSaveError } from './errors'
import { createInviteLinkCopier, createPosterSaver } from './saver'

export type PosterTask = 'copy' | 'saveCurrent' | 'saveAll'

export function useInvitePosters() {
  const platform = posterTerminalKind(platformName())
  const saver = createPosterSaver({ platform, adapter: createPosterAdapter(platform) })
  const copier = createInviteLinkCopier({ copy: setClipboardText })

  /** The preview is open while there is one. */
  const config = shallowRef<InvitePosterConfig>()
  const current = ref(0)
  const task = ref<PosterTask>()
  const savedCount = ref(0)

  const visit = useVisit(() => {
    config.value = undefined
  })

  const { run: openInvitePosters } = useAction(async () => {
    const isHere = visit()
    const answer = await answerOf(whileLoading('海报生成中', askForPosters))
    if (!isHere()) return
    if (!answer) return toast('邀请海报获取失败，请稍后重试')
    const offered = normalizePosterConfig(answer)
    if (offered.posters.length === 0) return toast(messageOf(answer, '邀请海报暂不可用'))
    current.value = 0
    config.value = offered
  })

  function close() {
    if (!task.value) config.value = undefined
  }

  async function perform(name: PosterTask, work: () => Promise<void>, successText: string) {
    if (task.value) return
    const isHere = visit()
    const report = name === 'copy' ? reportLinkCopyError : reportPosterSaveError
    task.value = name
    await work().then(
      () => isHere() && toast(successText),
      (error: PosterFailure) => isHere() && report(error),
    )
    task.value = undefined
  }

  async function copyLink() {
    const url = config.value?.inviteUrl
    if (url) await perform('copy', () => copier.copy(url), '邀请链接已复制')
  }

  async function saveCurrent() {
    const url = config.value?.posterUrls[current.value]
    const saved = platform === 'h5' ? '已调用浏览器下载，请查看下载记录' : '当前海报已保存到手机'
    if (url) await perform('saveCurrent', () => saver.save(url), saved)
  }

  async function saveAllPosters() {
    const urls = config.value?.posterUrls
    if (!urls) return
    const count = (completed: number) => {
      savedCount.value = completed
    }
    const saveAll = () => {
      count(0)
      return saver.saveAll(urls, count)
    }
    await perform(
      'saveAll',
      saveAll,
      platform === 'h5' ? `已调用 ${urls.length} 张海报下载` : `${urls.length} 张海报已全部保存`,
    )
  }

  onScopeDispose(() => {
    saver.dispose()
    copier.dispose()
  })

  return reactive({
    config,
    current,
    task,
    savedCount,
    openInvitePosters,
    close,
    copyLink,
    saveCurrent,
    saveAllPosters,
  })
}
