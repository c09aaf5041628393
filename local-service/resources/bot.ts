import type { Bot } from '@/types/bot'
import { Refusal } from '../http/refusal'
import type { Call } from '../http/context'
import { toBot } from '../world/botRecord'
import type { BotRecord } from '../world/bots'
import { INDICES } from '../world/indices'
import { noteChange } from '../world/botChanges'
import {
  createBot,
  findBot,
  refuseBeyondPlan,
  removeBot,
  saveSettings,
  steeredBot,
  switchSafeMode,
  viewedBot,
} from '../world/botSettings'
import { dayNumber } from '../world/calendar'
import { isOpen } from '../world/figures'
import { EVER } from '../world/periods'
import { pnlAt, type Position } from '../world/positions'
import { STRATEGIES } from '../world/strategies'
import { suggestedScripts } from '../world/suggestedScripts'
import { closePosition, removePosition } from '../world/trading'
import { listOf } from './botLists'
import { botReports } from './botReports'
import { logMethods } from './botLogs'
import { snapshotMethods } from './botSnapshots'
import { periodIn } from './lists'
import { pageOfTrades } from './tradeLists'
import type { Serves } from '../http/serves'

/** Lists all bots of the user. The enterprise lists show some of them apart, but summary and trades count them all. */
const botList = (call: Call) => listOf(call)

export function botShow({ world, user, args }: Call): { data: Bot } {
  const bot = viewedBot(world, user, args.number('botId') ?? args.number('id'))
  return { data: toBot(world, bot, world.positionsOfBot(bot), periodIn(world, args)) }
}

function botTrades(call: Call) {
  const bot = viewedBot(call.world, call.user, call.args.number('botId'))
  const { data, meta } = pageOfTrades(call, call.world.positionsOfBot(bot), 100)
  return { data, meta }
}

/** Changes the bot with the given id, or creates one. */
export function saveBot(call: Call): { success: true; message: string; data: Bot } {
  const { world, user, args } = call
  const isNew = !args.has('id')
  const bot = isNew ? createBot(world, user, args) : findBot(world, user, args.number('id'))
  if (!isNew) saveSettings(world, user, bot, args)
  return { success: true, message: isNew ? 'Bot created' : 'Bot saved', ...showBot(call, bot) }
}

function duplicateBot(call: Call) {
  const { world, user, args } = call
  const source = findBot(world, user, args.number('botId'))
  refuseBeyondPlan(user, source)
  const bot = createBot(world, user, args, { ...source, status: false, isLive: false })
  return { success: true, message: 'Bot duplicated', ...showBot(call, bot) }
}

function deleteBot({ world, user, args }: Call) {
  const bot = findBot(world, user, args.number('id'))
  if ((args.text('confirm') ?? '') !== bot.name.trim())
    throw new Refusal(422, { message: 'Type the name of the bot to delete it.' })
  removeBot(world, bot)
  return { success: true, message: 'Bot deleted' }
}

const showBot = ({ world }: Call, bot: BotRecord) => ({ data: toBot(world, bot, world.positionsOfBot(bot), EVER) })

/** For each quick action that closes trades, whether it closes an open trade with this result in rupees. */
const CLOSES: Record<string, (pnl: number) => boolean> = {
  close_all_open_trades: () => true,
  close_all_profit_trades: (pnl) => pnl > 0,
  close_all_loss_trades: (pnl) => pnl < 0,
}
/** For each quick action that deletes trades, whether it deletes this one. */
const DELETES: Record<string, (position: Position, today: number) => boolean> = {
  reset_open_trades: isOpen,
  reset_today_trades: ({ openedAt }, today) => dayNumber(openedAt) === today,
  reset_all_trades: () => true,
}

function botQuickAction({ world, user, args }: Call) {
  const bot = steeredBot(world, user, args.number('botId'))
  const action = args.text('action') ?? ''
  if (action === 'toggle_safe_mode') {
    noteChange(world, user, bot, () => switchSafeMode(world, bot))
    const now_in_safe_mode = !bot.hasPauseNewLotAdd
    return { message: now_in_safe_mode ? 'Trading paused' : 'Trading resumed', result: { now_in_safe_mode } }
  }
  const time = world.time()
  const own = world.positionsOfBot(bot)
  const closes = Object.hasOwn(CLOSES, action) ? CLOSES[action] : undefined
  if (closes) {
    const closing = own.filter((position) => isOpen(position) && closes(pnlAt(position, world.prices, time)))
    for (const position of closing) closePosition(world, position, time)
    return { message: `${closing.length} trade(s) closed` }
  }
  const deletes = Object.hasOwn(DELETES, action) ? DELETES[action] : undefined
  if (!deletes) throw new Refusal(422, { message: `Unknown action "${action}"` })
  const deleting = own.filter((position) => deletes(position, dayNumber(time)))
  for (const position of deleting) removePosition(world, position)
  return { message: `${deleting.length} trade(s) deleted` }
}

function botModifications({ world, user, args }: Call) {
  const bot = viewedBot(world, user, args.number('botId'))
  return { data: world.botChanges.filter(({ botId }) => botId === bot.id).slice(0, args.number('limit') ?? 20) }
}

function botSuggestedScripts({ world, user, args }: Call) {
  return { data: suggestedScripts(world, viewedBot(world, user, args.number('botId'))) }
}

function botMarketTypes({ world }: Call) {
  return {
    data: INDICES.map(({ key, name, script }) => ({ key, name, prefix: script, status: world.markets.has(key) })),
  }
}

export const bot: Serves<'bot'> = {
  ...snapshotMethods,
  ...botReports,
  ...logMethods,
  botList: { flat: botList },
  botShow: { nested: botShow },
  botTrades: { nested: botTrades },
  saveBot: { nested: saveBot },
  duplicateBot: { nested: duplicateBot },
  deleteBot: { nested: deleteBot },
  botQuickAction: { nested: botQuickAction },
  botSuggestedScripts: { nested: botSuggestedScripts },
  botModifications: { nested: botModifications },
  botAvailableStrategies: { flat: () => ({ data: [...STRATEGIES] }) },
  botMarketTypes: { flat: botMarketTypes },
}
