import { useEventListener } from '@vueuse/core'
import { ref } from 'vue'
import { logFailure } from '@/shared/answers/failures'

/** In milliseconds. If the page is back sooner, the payer was not in the app yet: it was only opening. */
const SHORTEST_ABSENCE = 1_500
const UNSAFE = ['javascript:', 'data:', 'blob:', 'file:', 'vbscript:', 'filesystem:']

/**
 * Tells whether an address may open a payment app. Each app has a scheme of its own, so all are allowed but those that
 * run or show what they carry.
 */
export const isAppLink = (address: string) => URL.canParse(address) && !UNSAFE.includes(new URL(address).protocol)

/** Opens a payment app in the page's place, and notices when the payer comes back from it. */
export function useAppReturn() {
  const isBack = ref(false)
  let openedAt: number | null = null
  let isAway = false

  function openApp(address: string): void {
    openedAt = Date.now()
    try {
      if (!isAppLink(address)) throw new Error('This address is no app’s')
      window.location.assign(address)
    } catch (error) {
      logFailure(error, 'Failed to open UPI app')
    }
  }

  function leave(): void {
    isAway ||= openedAt !== null
  }

  function comeBack(): void {
    if (isAway && openedAt !== null && Date.now() - openedAt >= SHORTEST_ABSENCE) isBack.value = true
  }

  useEventListener(document, 'visibilitychange', () => (document.visibilityState === 'hidden' ? leave() : comeBack()))
  useEventListener(window, 'focus', () => document.visibilityState === 'visible' && comeBack())
  useEventListener(window, 'pagehide', leave)
  useEventListener(window, 'pageshow', comeBack)

  return { isBack, openApp }
}
