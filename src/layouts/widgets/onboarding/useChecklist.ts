import { computed, type WritableComputedRef } from 'vue'
import { useRoute, useRouter } from 'vue-router'

const HASH = '#getting-started'

/**
 * Whether the checklist is open. The checklist covers the page, so it has an address of its own: the browser's Back
 * closes it, as people expect of something that looks like a page.
 */
export function useChecklist(): WritableComputedRef<boolean> {
  const route = useRoute()
  const router = useRouter()

  function close(): void {
    const page = { path: route.path, query: route.query }
    // The page below is the history entry before this one, unless somebody opened the checklist's own address.
    if (router.options.history.state.back === router.resolve(page).fullPath) router.back()
    else void router.replace(page)
  }

  return computed({
    get: () => route.hash === HASH,
    set(open) {
      if (open === (route.hash === HASH)) return
      if (open) void router.push({ path: route.path, query: route.query, hash: HASH })
      else close()
    },
  })
}
