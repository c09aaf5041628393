import { watch } from 'vue'
import { useAuthStore } from './authStore'

/** Titles the page by what the screen has loaded. Until there is such a name, the page keeps the title of its route. */
export function usePageTitle(name: () => string | null | undefined): void {
  const auth = useAuthStore()
  watch(
    name,
    (title) => {
      if (!title) return
      auth.setBreadcrumb([{ title }])
      document.title = title
    },
    // The watcher runs after the page's update: a screen that was left has gone by then, and can't title the next one.
    { immediate: true, flush: 'post' },
  )
}
