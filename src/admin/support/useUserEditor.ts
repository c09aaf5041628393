import { ref, shallowRef } from 'vue'
import { useAction } from '@/shared/steps/useAction'
import type { SupportedUser } from '@/types/support'
import type { UserRecord } from '@/types/user'
import { fetchUser } from '../users/widgets/fetchUser'

/**
 * Loads a user, and opens the dialog that edits that user. `isWanted` tells whether the user is still the one in sight:
 * otherwise the dialog would open over somebody else's conversation.
 */
export function useUserEditor(isWanted: (userId: number) => boolean = () => true) {
  const edited = shallowRef<UserRecord | null>(null)
  const isOpen = ref(false)
  const { run: edit, isBusy } = useAction(({ id }: SupportedUser) => fetchUser(id), {
    reads: 'newest',
    failed: 'Failed to load user',
    then(user) {
      if (!isWanted(user.id)) return
      edited.value = user
      isOpen.value = true
    },
  })
  return { edited, isOpen, edit, isBusy }
}
