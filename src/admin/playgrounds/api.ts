import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import type { AccountsBase, PlaygroundBase } from '@/types/remote/paths/playgrounds'

export const fetchAccounts = async (apiBase: AccountsBase) =>
  recordsOf((await pathCall(`GET ${apiBase}/accounts`)).accounts)

/** Finds instruments by a text. Without one, fetches a few suggestions. */
export async function fetchInstruments(apiBase: PlaygroundBase, text?: string) {
  const { derivatives } =
    text === undefined
      ? await pathCall(`GET ${apiBase}/derivatives/suggestions`, { query: { limit: 5 } })
      : await pathCall(`GET ${apiBase}/derivatives/search`, { query: { q: text, limit: 30 } })
  return recordsOf(derivatives)
}
