import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { accepted } from '@/shared/failures'
import { isRecord } from '@/shared/storedJson'
import { useAuthStore } from '@/stores/authStore'

const address = (path: string) => serviceAddress(`/api/v1/admin/market-feed-manager${path}`)

export async function askFeed<Answer>(path: string): Promise<Answer> {
  if (!useAuthStore().accessToken) throw new Error('Authentication required')
  const { data } = await http.get<Answer>(address(path))
  if (!isRecord(data)) throw new Error('Invalid response format')
  return accepted(data)
}

export const tellFeed = async (path: string, data: object = {}, method: 'post' | 'put' | 'delete' = 'post') =>
  (await http.request<unknown>({ method, url: address(path), ...(method !== 'delete' && { data }) })).data

/** What the service says of a failed command, else what became of the request. */
export const feedErrorText = (error: unknown, fallback: string): string =>
  (error instanceof Error && error.message) || fallback
