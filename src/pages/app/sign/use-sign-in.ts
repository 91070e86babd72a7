import { computed, ref, watch } from 'vue'
import { createSignInRecord, getSignInRecordSummary, type SignInResult } from '@/tamsel/api/member/signin'
import { useAction } from '@/tamsel/composables/use-action'
import { useToday } from '@/tamsel/composables/use-clock'
import { useLoad } from '@/tamsel/composables/use-load'
import { dataOf, quietly, unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'

/** The daily sign-in. A member who cannot make it in time loses the run, so yesterday's never stands in its way. */
export function useSignIn() {
  const user = useUserStore()
  const today = useToday()
  const readOn = ref('')
  const summary = useLoad(() => unwrap(getSignInRecordSummary()), {
    member: true,
    onLoaded: () => (readOn.value = today.value),
  })
  const isSignedIn = computed(() => summary.data?.todaySignIn === true && readOn.value === today.value)

  const result = ref<SignInResult>()
  const showsResult = ref(false)

  const { run: signIn, busy } = useAction(async () => {
    result.value = await dataOf(createSignInRecord())
    showsResult.value = !!result.value
    // Without an answer it may have been made all the same. The points page shows the member record's figure, and does
    // not ask for it.
    await quietly(() => Promise.all([summary.reload(), user.getInfo()]))
  })

  watch(today, () => quietly(() => summary.reload()))

  return { summary, isSignedIn, result, showsResult, signIn, busy }
}
