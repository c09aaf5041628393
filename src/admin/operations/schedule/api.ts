import { pathCall } from '@/app/pathCall'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { ScheduleDefinition } from '@/types/schedule'

/** Commands on the server may run for minutes. */
const PATIENCE = { timeout: 10 * 60_000 }

export const fetchStats = async () => answerFields(await pathCall('GET /admin/schedule-manager/stats'))

export async function fetchDefinitions(): Promise<readonly ScheduleDefinition[]> {
  const answer = await pathCall('GET /admin/schedule-manager/definitions')
  return recordsOf(Array.isArray(answer) ? answer : answer?.data)
}

export const syncSchedule = () => pathCall('POST /admin/schedule-manager/sync', PATIENCE)

export const runDefinition = (id: number) =>
  pathCall('POST /admin/schedule-manager/definitions/:id/run', { at: { id }, ...PATIENCE })

export const runPending = () => remoteCall('command', 'run', { command: 'app:service-manager run:pending' }, PATIENCE)
