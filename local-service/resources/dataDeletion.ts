import type { Call } from '../http/context'
import { check } from '../http/refusal'
import { openedIn } from '../world/figures'
import { periodOf } from '../world/periods'

/** For staff. Deletes the trades that the named bots of the named users opened on the given days. */
export function deleteTradesAndBotData({ world, args }: Call) {
  const dates = (args.fields.dateRange ?? {}) as Record<string, string | undefined>
  const from = dates.singleDate ?? dates.startDate
  const to = dates.singleDate ?? dates.endDate
  check({
    dateRange: (!from || !to || from > to) && 'Give a date or a range of dates.',
    confirmation: args.flag('confirmation') !== true && 'The deletion has not been confirmed.',
  })

  const names = (key: string, id: number) => args.text(key) === 'all' || Boolean(args.list(key)?.includes(id))
  const days = periodOf(0, null, from ?? null, to ?? null)
  const doomed = openedIn([...world.positions.values()], days).filter(
    ({ bot }) => names('userIds', bot.userId) && names('botIds', bot.id),
  )
  for (const { id } of doomed) world.positions.delete(id)
  return { data: { deleted: doomed.length, message: `${doomed.length} trades deleted` } }
}
