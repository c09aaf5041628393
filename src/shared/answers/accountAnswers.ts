import type { SessionUser } from '@/types/session'
import type { AccountSnapshot } from '@/types/snapshot'
import { isRecord, recordsOf } from './rows'

export const isUser = (value: unknown): value is SessionUser => isRecord(value) && 'id' in value

/** The snapshot in an answer: below a second `data`, or `data` itself when it has the marks of one. */
export function snapshotIn(data: unknown): AccountSnapshot | undefined {
  if (!isRecord(data)) return undefined
  if (isRecord(data.data)) return withLists(data.data)
  return 'accountId' in data || 'userName' in data ? withLists(data) : undefined
}

/** Money is watched on it: one member that should be a list and is none takes nothing else away. */
const withLists = (snapshot: AccountSnapshot): AccountSnapshot => ({
  ...snapshot,
  market: recordsOf(snapshot.market),
  openTradesByMarket: recordsOf(snapshot.openTradesByMarket),
})
