import { type ModalOptions, showModal } from '@/kit/messages'
import { useUserStore } from '@/tamsel/stores/user'

/** Resolves whether the member says yes. Whoever has taken their place meanwhile, from another tab, was not asked. */
export async function askMember(question: ModalOptions) {
  const user = useUserStore()
  const { memberId } = user
  const { confirm } = await showModal(question)
  return confirm && user.memberId === memberId
}
