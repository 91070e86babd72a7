import { ref, watch } from 'vue'
import { sameId } from '@/tamsel/helper/id'
import { useUserStore } from '@/tamsel/stores/user'

/**
 * Counts up when another member signs in over the page: the form holds private works, a voice and a consent.
 * A member whose session has only run out finds everything as it was.
 */
export function useFormTurn() {
  const user = useUserStore()
  const turn = ref(0)
  let ownerId = user.userInfo.id

  watch(
    () => user.userInfo.id,
    id => {
      if (id && ownerId && !sameId(id, ownerId)) turn.value++
      ownerId = id || ownerId
    },
  )

  return turn
}
