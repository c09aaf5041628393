import { ref } from 'vue'
import { failureStatus, logFailure } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'

/** Loads what a screen shows of one derivative, and tells one that doesn't exist from a load that failed. */
export function useDerivativeLoad<Details>(fetch: () => Promise<{ data?: Details | null }>) {
  const isMissing = ref(false)

  function tell(error: unknown): void {
    isMissing.value = failureStatus(error) === 404
    if (isMissing.value) {
      notify('warning', 'Derivative not found')
      return
    }
    logFailure(error, 'Failed to load derivative')
    notify('negative', 'Failed to load derivative data')
  }

  const loaded = useLoad(
    async ({ isWanted }) => {
      try {
        const { data } = await fetch()
        if (!data) throw new Error('Invalid response format')
        return data
      } catch (error) {
        if (isWanted()) tell(error)
        throw error
      }
    },
    { initial: undefined, report: 'none' },
  )
  return { ...loaded, isMissing }
}
