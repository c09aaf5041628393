import { answerRows, remoteCall } from '@/app/remoteCall'
import type { SearchOption } from '@/shared/forms/fields'

const LOOKED_THROUGH = 500
const MOST = 20

/** Finds bots whose id or name contains the text. The service also finds bots by their owner, which are left out here. */
export async function findBots(text: string): Promise<SearchOption<number>[]> {
  if (!text) return []
  return answerRows(await remoteCall('admin', 'adminBotsList', { per_page: LOOKED_THROUGH, search: text }))
    .filter(({ id, name }) => String(id).includes(text) || name?.toLowerCase().includes(text.toLowerCase()))
    .slice(0, MOST)
    .map(({ id, name }) => ({ value: id, label: `#${id} — ${name || 'Bot'}` }))
}
