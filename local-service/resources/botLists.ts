import type { Bot, BotListStats } from '@/types/bot'
import type { Call } from '../http/context'
import { listStats, positionsByBot, toBot } from '../world/botRecord'
import type { BotRecord } from '../world/bots'
import { resultOf } from '../world/figures'
import { isStaff } from '../world/people'
import { periodIn, selected, type ListRules } from './lists'

interface BotList {
  data: Bot[]
  meta: { stats: BotListStats }
}

const FILTERS: ListRules<Bot>['filters'] = {
  statusFilter: (bot, value) => String(bot.status) === value,
  isLiveFilter: (bot, value) => String(bot.isLive) === value,
  safeModeFilter: (bot, value) => String(!bot.hasPauseNewLotAdd) === value,
  botTypeId: (bot, value) => bot.botTypeKey === value,
  pnlFilter: (bot, value) => resultOf(Number(bot.netProfitAndLoss)) === value,
  idFilter: (bot, value) => value.split(',').some((id) => id.trim() === String(bot.id)),
}

/**
 * The user's bots that pass the filters, with their figures of the period. The totals count all bots that belong to the
 * list, whatever the filters. If staff give a number of bots, the list takes that many from all users.
 */
export function listOf({ world, user, args }: Call, belongs: (bot: BotRecord) => boolean = () => true): BotList {
  const period = periodIn(world, args)
  const most = args.number('perPage')
  const isOfAll = most !== null && isStaff(user)
  const positions = positionsByBot(isOfAll ? [...world.positions.values()] : world.positionsOf(user.id))
  const bots = (isOfAll ? world.bots : world.botsOf(user.id))
    .filter(belongs)
    .slice(0, most ?? undefined)
    .map((bot) => toBot(world, bot, positions.get(bot) ?? [], period))
  return { data: selected(bots, args, { filters: FILTERS }), meta: { stats: listStats(bots) } }
}
