import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import type { SupervisorStatus } from '@/types/supervisor'

const address = () => serviceAddress('/api/v1/admin/supervisor/programs')

export const fetchSupervisorStatus = async () => (await http.get<SupervisorStatus>(address())).data

/** A stop with a reason is a forced one. */
export async function steerProgram(name: string, action: 'start' | 'stop', reason?: string): Promise<unknown> {
  const body = reason === undefined ? {} : { force: true, reason }
  return (await http.post<unknown>(`${address()}/${encodeURIComponent(name)}/${action}`, body)).data
}
