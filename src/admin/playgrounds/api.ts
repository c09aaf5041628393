import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import type { InstrumentRow, PlaygroundAccount } from '@/types/playground'

type Playground = 'order-manager-playground' | 'trade-manager-playground' | 'upstox-playground'

/** Each playground has its own address, below which it has accounts and instruments as well. */
export const playgroundBase = (name: Playground) => serviceAddress(`/api/v1/admin/${name}`)

export async function fetchAccounts(apiBase: string): Promise<PlaygroundAccount[]> {
  const { data } = await http.get<{ accounts?: PlaygroundAccount[] | null }>(`${apiBase}/accounts`)
  return data.accounts ?? []
}

/** Without a text, a few suggestions. */
export async function fetchInstruments(apiBase: string, text?: string): Promise<InstrumentRow[]> {
  const [path, params] = text === undefined ? ['suggestions', { limit: 5 }] : ['search', { q: text, limit: 30 }]
  const { data } = await http.get<{ derivatives?: InstrumentRow[] | null }>(`${apiBase}/derivatives/${path}`, {
    params,
  })
  return data.derivatives ?? []
}
