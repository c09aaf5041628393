import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { SearchOption } from '@/shared/forms/fields'

const searchBy =
  (method: 'userSearch' | 'planSearch') =>
  async (query: string, _: unknown, signal: AbortSignal): Promise<SearchOption<number>[]> =>
    recordsOf((await remoteCall('traderManager', method, { query }, { signal })).data).map(({ id, label }) => ({
      value: id,
      label,
    }))

export const searchUsers = searchBy('userSearch')
export const searchPlans = searchBy('planSearch')
