import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { answerFields } from '@/app/remoteCall'
import type { ScheduleDefinition, ScheduleStats } from '@/types/schedule'

const addressOf = (path: string) => serviceAddress(`/api/v1/admin/schedule-manager/${path}`)

/** What the server runs may take its time. */
const RUN_TIMEOUT = 10 * 60_000

export async function fetchStats(): Promise<ScheduleStats> {
  return answerFields<ScheduleStats>((await http.get<unknown>(addressOf('stats'))).data)
}

/** The list stands in `data`, or is the answer itself. */
export async function fetchDefinitions(): Promise<ScheduleDefinition[]> {
  type Definitions = ScheduleDefinition[]
  const { data } = await http.get<Definitions | { data?: Definitions | null } | null>(addressOf('definitions'))
  return (Array.isArray(data) ? data : data?.data) ?? []
}

export const syncSchedule = async () =>
  (await http.post<{ output?: string }>(addressOf('sync'), {}, { timeout: RUN_TIMEOUT })).data

export const runDefinition = async (id: number) =>
  (await http.post<{ exit_code?: number }>(addressOf(`definitions/${id}/run`), {}, { timeout: RUN_TIMEOUT })).data

export const runPending = async () => {
  const order = { method: 'run', command: 'app:service-manager run:pending' }
  return (await http.post<unknown>(serviceAddress('/api/v1/command'), order, { timeout: RUN_TIMEOUT })).data
}
