import type { PlanLimits } from '@/types/plan'
import type { Args } from '../http/args'
import { check, notFound, Refusal } from '../http/refusal'
import { NEW_BOT, type BotRecord } from './bots'
import { isOpen } from './figures'
import { INDICES } from './indices'
import type { Person } from './people'
import { closePosition, leaveSafeMode } from './trading'
import type { World } from './world'

const TEXTS = ['name', 'riskLevel', 'enableMarkets'] as const
const LIMITED: readonly (keyof PlanLimits & keyof BotRecord)[] = [
  'allowedLot',
  'maxOrderExecute',
  'maxBudgetForBotAction',
  'maxBudgetPerScript',
  'minProfitPercentage',
  'maxHedge',
  'maxSlipPercentage',
  'safeModeTargetProfit',
  'safeModeTargetLoss',
  'allowedOpenPosition',
  'maxHoldingTime',
  'upperRangeLimit',
  'lowerRangeLimit',
]

export function findBot(world: World, user: Person, id: number | null): BotRecord {
  const bot = world.bots.find((bot) => bot.id === id && bot.userId === user.id)
  if (!bot) throw notFound('Bot')
  return bot
}

export function createBot(world: World, user: Person, args: Args, given: Partial<BotRecord> = {}): BotRecord {
  const own = world.botsOf(user.id)
  const most = user.plan?.maxBotLimit ?? Infinity
  if (own.length >= most) {
    const message = `Your plan allows ${most} bots. Upgrade it to add more.`
    throw new Refusal(403, { code: 'BOT_LIMIT_REACHED', message })
  }
  const bot: BotRecord = {
    ...NEW_BOT,
    isEnterprise: user.isEnterpriseAllotted,
    ...given,
    id: world.nextId(),
    userId: user.id,
    name: '',
  }
  if (given.name) refuseBeyondPlan(user, bot)
  saveSettings(world, user, bot, args)
  leaveSafeModeUnlessAsked(bot, args)
  world.bots.push(bot)
  return bot
}

function leaveSafeModeUnlessAsked(bot: BotRecord, args: Args): void {
  if (args.flag('hasPauseNewLotAdd') !== false) leaveSafeMode(bot)
}

/** Takes over the settings that the request names, all of them or none. */
export function saveSettings(world: World, user: Person, bot: BotRecord, args: Args): void {
  const wanted = { ...bot, ...settingsIn(bot, args) }
  const name = wanted.name.trim()
  const isTaken = world
    .botsOf(user.id)
    .some((other) => other.id !== bot.id && other.name.toLowerCase() === name.toLowerCase())
  const limits = problemsWithPlan(user, wanted)
  check({
    name:
      (!name && 'Bot name is required.') ||
      (name.length > 50 && 'Bot name may not be greater than 50 characters.') ||
      (isTaken && 'A bot with this name already exists.'),
    enableMarkets: !isMarketList(wanted.enableMarkets) && 'Choose at least one market.',
    isLive: wanted.isLive && !bot.isLive && !user.plan?.isLiveAllowed && 'Your plan does not include live trading.',
    ...Object.fromEntries(Object.entries(limits).filter(([key]) => args.has(key))),
  })
  const [primary] = INDICES.filter(({ key }) => wanted.enableMarkets.startsWith(key))
  Object.assign(bot, wanted, {
    name,
    botTypeKey: primary?.key ?? bot.botTypeKey,
    isInSafeMode: !wanted.hasPauseNewLotAdd,
  })
}

/** Each setting keeps its kind: a number stays a number, a switch a switch. */
function settingsIn(bot: BotRecord, args: Args): Partial<BotRecord> {
  const entries = Object.entries(bot).flatMap(([key, present]): [string, unknown][] => {
    if (key === 'id' || key === 'userId' || key === 'isEnterprise' || !(key in args.fields)) return []
    if (typeof present === 'boolean') return [[key, args.flag(key) ?? present]]
    if (typeof present === 'number' || key.endsWith('_id')) return [[key, args.number(key)]]
    return TEXTS.some((text) => text === key) ? [[key, args.text(key) ?? '']] : []
  })
  return Object.fromEntries(entries)
}

const isMarketList = (keys: string) => keys.split(',').every((key) => INDICES.some((index) => index.key === key))

function problemsWithPlan({ plan }: Person, bot: BotRecord): Record<string, string> {
  const limits = plan?.limit ?? {}
  const beyond = LIMITED.filter((key) => limits[key] != null && Number(bot[key]) > Number(limits[key]))
  return Object.fromEntries(beyond.map((key) => [key, `${key} is ${bot[key]}; your plan allows ${limits[key]}.`]))
}

function refuseBeyondPlan(user: Person, bot: BotRecord): void {
  const plan_limit = Object.values(problemsWithPlan(user, bot))
  if (plan_limit.length) throw new Refusal(422, { message: 'The bot exceeds your plan.', errors: { plan_limit } })
}

/** A bot takes its trades with it, so that all sums still agree. */
export function removeBot(world: World, bot: BotRecord): void {
  for (const position of world.positions.values()) {
    if (position.bot !== bot) continue
    if (isOpen(position)) closePosition(world, position, world.time())
    world.positions.delete(position.id)
  }
  world.bots.splice(world.bots.indexOf(bot), 1)
}
