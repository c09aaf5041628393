import { defineStore } from 'pinia'
import { ref, shallowRef } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { failureBody, logFailure, messageOf } from '@/shared/answers/failures'
import { newestOnly } from '@/shared/loads/sessionGuard'
import { holdsUserData } from '@/stores/userData'
import type { ProjectionParams, ProjectionResult } from '@/types/projection'
import { readProjection } from './projection'

const FAILED = 'Failed to fetch revenue projection'

/** The last revenue projection. The store keeps it while its screen is closed. */
export const useRevenueStore = defineStore('revenueStore', () => {
  const result = shallowRef<ProjectionResult | null>(null)
  const loading = ref(false)
  const error = ref<string | null>(null)
  const begin = newestOnly()

  async function fetchProjection(params: ProjectionParams = {}): Promise<ProjectionResult> {
    const isNewest = begin()
    loading.value = true
    error.value = null
    try {
      const projection = readProjection(answerData(await remoteCall('command', 'revenueProjection', { data: params })))
      if (isNewest()) result.value = projection
      return projection
    } catch (failure) {
      logFailure(failure, 'Error fetching revenue projection:')
      if (isNewest()) error.value = failureBody(failure)?.message || messageOf(failure, FAILED)
      throw failure
    } finally {
      if (isNewest()) loading.value = false
    }
  }

  holdsUserData(() => {
    result.value = null
    loading.value = false
    error.value = null
  })

  return { result, loading, error, fetchProjection }
})
