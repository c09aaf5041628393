import { watch } from 'vue'
import { useAuthStore } from './authStore'

/** Names the page by what the screen has loaded. Until there is such a name, it keeps that of its route. */
export function usePageTitle(name: () => string | null | undefined): void {
  const auth = useAuthStore()
  watch(
    name,
    (title) => {
      if (!title) return
      auth.setBreadcrumb([{ title }])
      document.title = title
    },
    // After a move the former screen must not name the next one: by then it has gone.
    { immediate: true, flush: 'post' },
  )
}
