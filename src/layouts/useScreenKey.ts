import { computed, onScopeDispose, ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useAuthStore } from '@/stores/authStore'

/**
 * Returns a key that tells one screen from the next: another record or another person builds the screen anew, another
 * query doesn't. The person in the key changes only with a move: a session that changes hands moves on at once, and the
 * screen it leaves stays as it was.
 */
export function useScreenKey() {
  const route = useRoute()
  const auth = useAuthStore()
  const person = ref(auth.user.id)
  onScopeDispose(useRouter().afterEach(() => void (person.value = auth.user.id)))
  return computed(() => `${route.meta.screen ?? route.path} ${person.value}`)
}
