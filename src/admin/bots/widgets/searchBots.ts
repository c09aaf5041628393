import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { FieldOption } from '@/shared/forms/fields'

const MOST = 20

/**
 * Finds bots of all users, for pickers of the staff. Users often give the same names, so each comes with its number.
 */
export async function searchBots(text: string, chosen?: number | null): Promise<FieldOption<number>[]> {
  const { data } = await remoteCall('admin', 'getAllBots', {
    search: text,
    selectedId: chosen ?? undefined,
    limit: MOST,
  })
  return recordsOf(data).map(({ id, name }) => ({ value: id, label: name ? `${name} (#${id})` : `Bot #${id}` }))
}
