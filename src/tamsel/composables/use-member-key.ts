import { readonly, ref } from 'vue'
import { onMemberChange } from './on-member-change'

/** The `key` for a component that holds too much of a member to forget it piece by piece: the next gets a new one. */
export function useMemberKey() {
  const changes = ref(0)
  onMemberChange(() => changes.value++)
  return readonly(changes)
}
