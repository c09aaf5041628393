import type { Bot } from '@/types/bot'
import { Refusal } from '../http/refusal'
import type { Call } from '../http/context'
import { toBot } from '../world/botRecord'
import type { BotRecord } from '../world/bots'
import { INDICES } from '../world/indices'
import { createBot, findBot, removeBot, saveSettings } from '../world/botSettings'
import { enterSafeMode, leaveSafeMode } from '../world/trading'
import { listOf } from './botLists'
import { periodIn } from './lists'
import { pageOfTrades } from './tradeLists'

export const botList = (call: Call) => listOf(call, ({ isEnterprise }) => !isEnterprise)

export function botShow({ world, user, args }: Call): { data: Bot } {
  const bot = findBot(world, user, args.number('botId') ?? args.number('id'))
  const own = world.positionsOf(user.id).filter((position) => position.bot === bot)
  return { data: toBot(world, bot, own, periodIn(world, args)) }
}

export function botTrades(call: Call) {
  const { data, meta } = pageOfTrades(call, call.world.positionsOf(call.user.id), 100)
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

export function duplicateBot(call: Call) {
  const { world, user, args } = call
  const source = findBot(world, user, args.number('botId'))
  const bot = createBot(world, user, args, { ...source, status: false, isLive: false })
  return { success: true, message: 'Bot duplicated', ...showBot(call, bot) }
}

export function deleteBot({ world, user, args }: Call) {
  const bot = findBot(world, user, args.number('id'))
  if (args.text('confirm') !== String(bot.name).trim())
    throw new Refusal(422, { message: 'Type the name of the bot to delete it.' })
  removeBot(world, bot)
  return { success: true, message: 'Bot deleted' }
}

const showBot = ({ world }: Call, bot: BotRecord) => {
  const own = world.positionsOf(bot.userId).filter((position) => position.bot === bot)
  return { data: toBot(world, bot, own, { from: -Infinity, to: Infinity }) }
}

export function botQuickAction({ world, user, args }: Call) {
  const bot = findBot(world, user, args.number('botId'))
  const action = args.text('action')
  if (action !== 'toggle_safe_mode') throw new Refusal(422, { message: `Unknown action "${action}"` })
  if (bot.hasPauseNewLotAdd) enterSafeMode(world, bot, world.time(), 'manual')
  else leaveSafeMode(bot)
  const now_in_safe_mode = !bot.hasPauseNewLotAdd
  return { message: now_in_safe_mode ? 'Safe mode is on' : 'Safe mode is off', result: { now_in_safe_mode } }
}

export function botMarketTypes({ world }: Call) {
  return {
    data: INDICES.map(({ key, name, script }) => ({ key, name, prefix: script, status: world.markets.has(key) })),
  }
}
