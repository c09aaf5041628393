import type { SessionUser } from '@/types/session'
import type { AccountSnapshot } from '@/types/snapshot'
import { isRecord, recordsOf } from './rows'

export const isUser = (value: unknown): value is SessionUser => isRecord(value) && 'id' in value

/**
 * The account's snapshot in an answer's `data`: a second `data` inside, or `data` itself if it looks like a snapshot.
 */
export function snapshotIn(data: unknown): AccountSnapshot | undefined {
  if (!isRecord(data)) return undefined
  if (isRecord(data.data)) return withLists(data.data)
  return 'accountId' in data || 'userName' in data ? withLists(data) : undefined
}

/** Reads each list by itself, so that a faulty one leaves the rest of the snapshot, and its amounts, on the screen. */
const withLists = (snapshot: AccountSnapshot): AccountSnapshot => ({
  ...snapshot,
  market: recordsOf(snapshot.market),
  openTradesByMarket: recordsOf(snapshot.openTradesByMarket),
})
