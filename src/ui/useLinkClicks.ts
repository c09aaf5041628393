import { useRouter } from 'vue-router'

/**
 * Follows the plain links of a list without loading the page anew. Where rows come by the dozen while somebody scrolls,
 * a `RouterLink` in each costs too much.
 */
export function useLinkClicks() {
  const router = useRouter()
  return (event: MouseEvent) => {
    const { target, button, defaultPrevented } = event
    const isElsewhere = event.metaKey || event.altKey || event.ctrlKey || event.shiftKey
    const path = target instanceof Element && target.closest('a')?.getAttribute('href')
    if (!path || button || defaultPrevented || isElsewhere) return
    event.preventDefault()
    void router.push(path)
  }
}
