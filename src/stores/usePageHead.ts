import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import type { BreadcrumbItem } from '@/types/session'
import { useAuthStore } from './authStore'

/**
 * Names the page: its trail in the frame, and the browser's title, which is the last step's unless told. Given as
 * functions, both follow what the screen has loaded.
 */
export function usePageHead(trail: MaybeRefOrGetter<BreadcrumbItem[]>, title?: MaybeRefOrGetter<string>): void {
  const auth = useAuthStore()
  watch(
    () => [toValue(trail), toValue(title)] as const,
    ([steps, name]) => {
      auth.setBreadcrumb(steps)
      document.title = name ?? steps.at(-1)?.title ?? 'Dashboard'
    },
    // After a move the former screen must not name the next one: by then it has gone.
    { immediate: true, flush: 'post' },
  )
}
