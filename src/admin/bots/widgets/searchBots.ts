import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import type { FieldOption } from '@/shared/forms/fields'

const MOST = 20

/** For a staff's choice among the bots of all users, who often give them the same names. */
export async function searchBots(text: string, chosen?: number | null): Promise<FieldOption<number>[]> {
  const { data } = await remoteCall('admin', 'getAllBots', {
    search: text,
    selectedId: chosen ?? undefined,
    limit: MOST,
  })
  return recordsOf(data).map(({ id, name }) => ({ value: id, label: name ? `${name} (#${id})` : `Bot #${id}` }))
}
