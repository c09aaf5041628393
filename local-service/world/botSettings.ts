import type { Numeric } from '@/types/api'
import type { Args } from '../http/args'
import { check, notFound, Refusal } from '../http/refusal'
import { noteChange } from './botChanges'
import { NEW_BOT, type BotRecord } from './bots'
import { INDICES, indexOf } from './indices'
import { isStaff, liveTerms, type Person } from './people'
import { closePosition, enterSafeMode, leaveSafeMode, removePosition } from './trading'
import type { World } from './world'

const TEXTS = new Set(['name', 'riskLevel', 'enableMarkets'])

/** The least and the greatest value that the service accepts for each number. */
const BOUNDS = {
  allowedLot: [1, 10],
  allowedOpenPosition: [1, 50],
  checkTimeForExit: [1, 120],
  exitIfLossInLast: [1, 60],
  flatTargetProfit: [0, Infinity],
  lowerRangeLimit: [1, Infinity],
  maxBudgetForBotAction: [0, Infinity],
  maxBudgetPerScript: [0, Infinity],
  maxHedge: [1, 100],
  maxHoldingTime: [0, Infinity],
  maxOrderExecute: [1, 50],
  maxSlipPercentage: [1, 100],
  minProfitPercentage: [1, 100],
  safeModeSlotCount: [1, 10],
  safeModeTargetLoss: [0, Infinity],
  safeModeTargetProfit: [0, Infinity],
  softTargetHoldMinutes: [0, 1_440],
  softTargetProfitPercentage: [0, 99],
  upperRangeLimit: [1, Infinity],
} as const satisfies Partial<Record<keyof BotRecord, readonly [number, number]>>
type BoundedKey = keyof typeof BOUNDS
const BOUNDED = Object.keys(BOUNDS) as BoundedKey[]

export function findBot(world: World, user: Person, id: number | null): BotRecord {
  const bot = world.bots.find((bot) => bot.id === id && bot.userId === user.id)
  if (!bot) throw notFound('Bot')
  return bot
}

/** Finds a bot that the user may change: one of their own, or any bot for the staff. */
export function steeredBot(world: World, user: Person, id: number | null): BotRecord {
  const bot = world.bots.find((bot) => bot.id === id)
  return bot && isStaff(user) ? bot : findBot(world, user, id)
}

/** Finds a bot that the user may see: also a bot that trades for a plan in which the user holds seats. */
export function viewedBot(world: World, user: Person, id: number | null): BotRecord {
  const { plans, seats } = world.investments
  const invested = plans
    .filter((plan) => seats.some(({ planId, userId }) => planId === plan.id && userId === user.id))
    .flatMap(({ bots }) => bots)
    .find((bot) => bot.id === id && world.bots.includes(bot))
  return invested ?? steeredBot(world, user, id)
}

export function createBot(world: World, user: Person, args: Args, given: Partial<BotRecord> = {}): BotRecord {
  const most = user.plan?.maxBotLimit ?? Infinity
  if (world.botsOf(user.id).length >= most) {
    const message = `Your plan allows ${most} bots. Upgrade it to add more.`
    throw new Refusal(403, { code: 'BOT_LIMIT_REACHED', message })
  }
  const isEnterprise = user.isEnterpriseAllotted
  const bot: BotRecord = { ...NEW_BOT, isEnterprise, ...given, id: world.nextId(), userId: user.id, name: '' }
  leaveSafeMode(world, bot)
  saveSettings(world, user, bot, args)
  world.bots.push(bot)
  return bot
}

/**
 * Saves the settings that the request names, all of them or none. The limits of the owner's plan don't bind the staff.
 */
export function saveSettings(world: World, user: Person, bot: BotRecord, args: Args): void {
  const wanted = { ...bot, ...settingsIn(bot, args) }
  const isOwner = bot.userId === user.id
  const others = world.botsOf(bot.userId).filter((other) => other.id !== bot.id)
  const isTaken = others.some((other) => other.name.toLowerCase() === wanted.name.toLowerCase())
  const goesLive = isOwner && wanted.isLive && !bot.isLive
  const beyondPlan = Object.entries(isOwner ? problemsWithPlan(user, wanted) : {}).filter(([key]) => args.has(key))
  check({
    name:
      (!wanted.name && 'Bot name is required.') ||
      (wanted.name.length > 50 && 'Bot name may not be greater than 50 characters.') ||
      (isTaken && 'A bot with this name already exists.'),
    enableMarkets: !isMarketList(wanted.enableMarkets) && 'Choose at least one market.',
    isLive: goesLive && !liveTerms(user, world.now()).isLiveAllowed && 'Your plan does not include live trading.',
    ...problemsWithBounds(wanted, args),
    ...Object.fromEntries(beyondPlan),
  })
  if (bot.isLive && !wanted.isLive) closeLiveOrders(world, bot)
  const mayAddLots = args.flag('hasPauseNewLotAdd') ?? bot.hasPauseNewLotAdd
  const change = () => {
    Object.assign(bot, wanted, { botTypeKey: indexOf(wanted.enableMarkets.split(',')[0]).key })
    if (mayAddLots !== bot.hasPauseNewLotAdd) switchSafeMode(world, bot)
  }
  if (world.bots.includes(bot)) noteChange(world, user, bot, change)
  else change()
}

export function closeLiveOrders(world: World, bot: BotRecord): void {
  for (const position of world.positionsOfBot(bot)) if (position.isLive) closePosition(world, position, world.time())
}

export function switchSafeMode(world: World, bot: BotRecord): void {
  if (bot.hasPauseNewLotAdd) enterSafeMode(world, bot, world.time(), 'manual')
  else leaveSafeMode(world, bot)
}

/** Fields that can't be set one by one: safe mode, for example, begins and ends as a whole. */
const NO_SETTINGS = new Set(['id', 'userId', 'isEnterprise', 'isInSafeMode', 'hasPauseNewLotAdd', 'isSoftTargetPaused'])

/** Reads the request's settings. Each keeps its type: a number stays a number, a switch a switch. */
function settingsIn(bot: BotRecord, args: Args): Partial<BotRecord> {
  const entries = Object.entries(bot).flatMap(([key, present]): [string, unknown][] => {
    if (!(key in args.fields) || NO_SETTINGS.has(key)) return []
    if (typeof present === 'boolean') return [[key, args.flag(key) ?? present]]
    if (typeof present === 'number') return [[key, args.number(key) ?? present]]
    if (key.endsWith('_id')) return [[key, args.number(key)]]
    return TEXTS.has(key) ? [[key, args.text(key) ?? (present === null ? null : '')]] : []
  })
  return Object.fromEntries(entries)
}

const isMarketList = (keys: string) => keys.split(',').every((key) => INDICES.some((index) => index.key === key))

/** Checks only the numbers that the request names: other values of the bot are no reason to refuse a change. */
function problemsWithBounds(bot: BotRecord, args: Args): Record<string, string> {
  const problems = BOUNDED.filter((key) => args.has(key)).map((key) => {
    const [least, most] = BOUNDS[key]
    const value = Number(bot[key])
    return [key, value >= least && value <= most ? '' : `${key} must be between ${least} and ${most}.`]
  })
  return Object.fromEntries(problems)
}

function problemsWithPlan({ plan }: Person, bot: BotRecord): Record<string, string> {
  const limits: Partial<Record<BoundedKey, Numeric | null>> = plan?.limit ?? {}
  const beyond = BOUNDED.filter((key) => limits[key] != null && Number(bot[key]) > Number(limits[key]))
  return Object.fromEntries(beyond.map((key) => [key, `${key} is ${bot[key]}; your plan allows ${limits[key]}.`]))
}

/** Refuses a copy whose settings go beyond its owner's plan, and names all of them at once. */
export function refuseBeyondPlan(user: Person, bot: BotRecord): void {
  const plan_limit = Object.values(problemsWithPlan(user, bot))
  if (plan_limit.length) throw new Refusal(422, { message: 'The bot exceeds your plan.', errors: { plan_limit } })
}

/** Deletes a bot with its trades, so that all sums still agree. */
export function removeBot(world: World, bot: BotRecord): void {
  for (const position of world.positions.values()) if (position.bot === bot) removePosition(world, position)
  world.bots.splice(world.bots.indexOf(bot), 1)
}
