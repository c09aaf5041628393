import { useRouter } from 'vue-router'

/** Returns a function that goes back to the page before, or to `otherwise` where there is none, as in a new tab. */
export function useGoBack(otherwise = '/dashboard') {
  const router = useRouter()
  return (): void => {
    // Not all browsers have `navigation`. The history's length also counts a new tab's empty page.
    const hasPage = typeof navigation === 'undefined' ? history.length > 1 : navigation.canGoBack
    if (hasPage) router.back()
    else void router.push(otherwise)
  }
}

/**
 * Goes back in the browser's history if the page before has the given path, so that a list is found as it was left.
 * Tells whether it has gone back.
 */
export function useStepBack(): (path: string) => boolean {
  const router = useRouter()
  return (path) => {
    const { back } = router.options.history.state
    const isNext = typeof back === 'string' && back.split('?')[0] === path
    if (isNext) router.back()
    return isNext
  }
}
