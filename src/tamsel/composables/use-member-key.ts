import { readonly, ref } from 'vue'
import { onSignOut } from './on-sign-out'

/** The `key` for a component that holds too much of a member to forget it piece by piece: the next gets a new one. */
export function useMemberKey() {
  const departures = ref(0)
  onSignOut(() => departures.value++)
  return readonly(departures)
}
