import type { BreadcrumbItem } from '@/types/session'
import { useAuthStore } from './authStore'

/** Names the page: its trail in the frame, and the browser's title, which is the last step's unless told. */
export function usePageHead(trail: BreadcrumbItem[], title = trail.at(-1)?.title ?? 'Dashboard'): void {
  useAuthStore().setBreadcrumb(trail)
  document.title = title
}
