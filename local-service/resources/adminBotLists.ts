import type { AdminBotRow } from '@/types/remote/admin/bots'
import type { Call } from '../http/context'
import { positionsByBot, toBot } from '../world/botRecord'
import type { BotRecord } from '../world/bots'
import { bucketsOf, openedIn, resultOf, sumOf } from '../world/figures'
import type { Person } from '../world/people'
import { EVER } from '../world/periods'
import type { Position } from '../world/positions'
import { isInactive, toUserRow, type Figures } from '../world/userRecord'
import { offered, pageOf, periodIn, selected, type ListRules } from './lists'

/**
 * The figures by which the list is filtered and ordered. The record that travels is made only for the rows of the page.
 */
interface BotRow {
  bot: BotRecord
  owner?: Person
  /** The bot's positions of all time. */
  own: Position[]
  /** The result of the closed positions, in rupees. */
  booked: number
  /** The number of open positions. */
  open: number
  net: ReturnType<typeof bucketsOf>['net']
}

const is = (holds: boolean, value: string) => String(holds) === value

const RULES: ListRules<BotRow> = {
  searched: ({ bot, owner }) => [bot.id, bot.name, owner?.name, owner?.email],
  filters: {
    userId: ({ bot }, value) => String(bot.userId) === value,
    statusFilter: ({ bot }, value) => is(bot.status, value),
    enableMarket: ({ bot }, value) => bot.enableMarkets.split(',').includes(value),
    isLiveFilter: ({ bot }, value) => is(bot.isLive, value),
    safeModeFilter: ({ bot }, value) => is(!bot.hasPauseNewLotAdd, value),
    pnlFilter: ({ net }, value) => resultOf(net.totalPnL) === value,
    hasTrade: ({ net }, value) => is(net.totalTrades > 0, value),
    userSubscriptionFilter: ({ owner }, value) => (owner?.plan?.cost ?? 0) > 0 === (value === 'paid'),
  },
  orders: {
    id: ({ bot }) => bot.id,
    name: ({ bot }) => bot.name,
    totalPnL: ({ booked }) => booked,
    winRate: ({ net }) => net.win_rate,
    totalTrades: ({ net }) => net.totalTrades,
    openTrades: ({ open }) => open,
  },
}

/**
 * The bots that pass the request's filters, with their figures of its period. With a period, only bots that traded in
 * it are listed, unless the request filters by trades itself.
 */
function found({ world, args }: Call): BotRow[] {
  const asked = world.person(args.number('userId'))
  const period = periodIn(world, args)
  const positions = positionsByBot([...world.positions.values()])
  const rows = world.bots.flatMap((bot): BotRow[] => {
    const owner = world.person(bot.userId)
    const isAway = owner?.locked || (owner && isInactive(owner, world.now()))
    if (isAway && !asked && !args.flag('includeLockedInactiveUsers')) return []
    const own = positions.get(bot) ?? []
    const traded = openedIn(own, period)
    if (period !== EVER && !traded.length && !args.has('hasTrade')) return []
    const { net, booked, unbooked } = bucketsOf(world, traded)
    return [{ bot, owner, own, net, booked: booked.totalPnL, open: unbooked.totalTrades }]
  })
  return selected(rows, args, RULES)
}

export function adminBotsList(call: Call) {
  const { world, args } = call
  const { data, meta } = pageOf(found(call), args, 10_000)
  const period = periodIn(world, args)
  const records = data.map(({ bot, own, net }): AdminBotRow => ({
    ...toBot(world, bot, own, period),
    winRate: net.win_rate,
  }))
  return { data: records, meta }
}

export function adminBotsSummary(call: Call) {
  const rows = found(call)
  const count = (passes: (row: BotRow) => boolean) => rows.filter(passes).length
  return {
    data: {
      total: rows.length,
      active: count(({ bot }) => bot.status),
      live: count(({ bot }) => bot.isLive),
      safeMode: count(({ bot }) => !bot.hasPauseNewLotAdd),
      withOpenTrades: count(({ open }) => open > 0),
      bookedPnl: sumOf(rows.map(({ booked }) => booked)),
    },
  }
}

/** The users who have any bots, or any trades, as `what` says. */
export function usersWith(what: keyof Figures, { world, args }: Call) {
  const people = [...world.people, ...world.crowd()].filter((one) => toUserRow(world, one).figures[what].total > 0)
  const data = offered(people, args, ({ id, name, email }) => [id, name, email])
  return { data: data.map(({ id, name, email }) => ({ id, name, email })) }
}

export const getUsersWithBots = (call: Call) => usersWith('bots', call)

export function getAllBots({ world, args }: Call) {
  const data = offered(world.bots, args, ({ id, name }) => [id, name])
  return { data: data.map(({ id, name }) => ({ id, name })) }
}
