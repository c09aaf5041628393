import { tryOnScopeDispose } from '@vueuse/core'
import { computed, ref } from 'vue'
import { logFailure } from '@/shared/answers/failures'
import type { Tone } from '@/shared/formats/tones'
import { newestOnly } from '@/shared/loads/sessionGuard'

export type CheckStatus = 'success' | 'error' | 'checking' | 'pending'

export const CHECK_STATUS: Record<CheckStatus, { icon: string; label: string; tone: Tone }> = {
  success: { icon: 'check_circle', label: 'Passed', tone: 'profit' },
  error: { icon: 'cancel', label: 'Failed', tone: 'loss' },
  checking: { icon: 'schedule', label: 'Checking', tone: 'info' },
  pending: { icon: 'radio_button_unchecked', label: 'Pending', tone: 'neutral' },
}

/**
 * One item of the checklist. `judge` reads the answer and tells whether the check has passed, or null when the answer
 * doesn't say; `unanswered` runs after a request that failed. Neither runs once the screen or the session has gone.
 */
export function useCheck<Answer>(
  ask: () => Promise<Answer>,
  judge: (answer: Answer) => boolean | null,
  unanswered: () => void,
) {
  const verdict = ref<boolean | null>(null)
  /** Whether the request failed, so that nothing is known of what it was to check. */
  const isUnanswered = ref(false)
  const busy = ref(false)
  const begin = newestOnly()
  let isGone = false
  tryOnScopeDispose(() => {
    isGone = true
    begin()
  })

  const status = computed<CheckStatus>(() => {
    if (busy.value) return 'checking'
    if (verdict.value === null) return 'pending'
    return verdict.value ? 'success' : 'error'
  })

  async function run(): Promise<void> {
    if (isGone) return
    const isNewest = begin()
    busy.value = true
    verdict.value = null
    isUnanswered.value = false
    try {
      const answer = await ask()
      if (isNewest()) verdict.value = judge(answer)
    } catch (error) {
      if (!isNewest()) return
      logFailure(error)
      verdict.value = false
      isUnanswered.value = true
      unanswered()
    } finally {
      if (isNewest()) busy.value = false
    }
  }

  return { status, busy, isUnanswered, run }
}
