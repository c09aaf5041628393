import { answerData, remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import type { VersionInfo } from '@/types/system'

/** Loads which release of the service runs. If that fails, it counts as the first release, of today. */
export async function fetchVersion(): Promise<VersionInfo> {
  try {
    return answerData(await remoteCall('system', 'getVersionInfo')) ?? {}
  } catch (error) {
    logFailure(error, 'Error fetching version info:')
    const today = new Date().toLocaleDateString('en-US', { month: 'short', day: 'numeric', year: 'numeric' })
    return { version: '1.0.0', dateFormatted: today }
  }
}
