import { computed, ref } from 'vue'
import { AiTokenApi, type AiTokenSummary, TokenFlow } from '@/biz/api/chat/token'
import { usePage } from '@/kit/pages'
import { useExit } from '@/tamsel/composables/use-exit'
import { type Load, useLoad } from '@/tamsel/composables/use-load'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import { unwrap } from '@/tamsel/request'
import { replacePage } from '@/tamsel/router'
import { LOGIN_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'

export const AI_TOKEN_RECORD_TABS = [
  { name: '全部', inorOut: undefined },
  { name: '消耗', inorOut: TokenFlow.consumed },
  { name: '入账', inorOut: TokenFlow.credited },
]

const EMPTY_SUMMARY: AiTokenSummary = {
  computeBalance: 0,
  tokenBalance: 0,
  totalExchangedToken: 0,
  totalUsedToken: 0,
  tokenCapacity: 0,
  usagePercent: 0,
  tokensPerCompute: 1000,
  chatConsumeMultiplier: 1,
}

/** The member's AI Token figures, and the records under the chosen tab. */
export function useWallet() {
  const page = usePage()
  const user = useUserStore()
  const exit = useExit()
  const tab = ref(0)

  /** In this page's place: over it, going back would only lead to the login page again. */
  async function leaveForLogin() {
    await user.restoreNativeSession()
    if (user.isLogin) return
    exit.leave(() => replacePage(LOGIN_PAGE, { Rurl: page.path }))
  }

  const loading = { member: true, refusal: 'failed', onVisitor: leaveForLogin } as const

  const summaryLoad: Load<AiTokenSummary> = useLoad(async () => {
    const answered = await unwrap(AiTokenApi.getAiTokenSummary())
    return { ...summary.value, ...answered }
  }, loading)
  const summary = computed(() => summaryLoad.data ?? EMPTY_SUMMARY)
  const rate = computed(() => Number(summary.value.tokensPerCompute) || EMPTY_SUMMARY.tokensPerCompute)

  const records = usePagedList(
    query =>
      unwrap(AiTokenApi.getAiTokenRecordPage({ ...query, inorOut: AI_TOKEN_RECORD_TABS[tab.value]?.inorOut })).catch(
        error => {
          console.warn('获取 AI Token 流水失败', error)
          throw error
        },
      ),
    loading,
  )

  /** The page stays where it is, for the tabs stand in its middle. */
  function chooseTab(index: number) {
    tab.value = index
    return records.reload({ clear: true })
  }

  /** Resolves with the figures; the records follow. */
  function reloadAiTokenPage() {
    void records.reload()
    return summaryLoad.reload()
  }

  return { summaryLoad, summary, rate, records, tab, chooseTab, reloadAiTokenPage }
}
