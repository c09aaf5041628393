import { REPLAY_TIME, startBacktest } from './backtests'
import { addPaidPlans } from './billing/history'
import { tellDailyReport, tellTargetReached } from './botNotices'
import { addEarlierRequests } from './billing/earlierRequests'
import { botPerformance } from './botPerformance'
import { NEW_BOT, type BotRecord } from './bots'
import { dayNumber, previousTradingDay, sessionEnd, sessionStart, tradingDaysUpTo } from './calendar'
import { createBrokerAccount, SESSION } from './brokerAccounts'
import { bucketOf, openedIn } from './figures'
import { indexOf } from './indices'
import { addInvestments } from './investments/usual'
import { addEarlierChanges } from './earlierChanges'
import { welcome } from './newcomers'
import { notify } from './notices'
import { addOutages } from './operations/outages'
import { keepScaling } from './operations/scaling'
import { addOwnOrderManagers, allotOrderManager } from './orderManagers'
import { accountId, createPerson, demoAccounts, OTHER_NAMES } from './people'
import { planOf } from './plans'
import type { Position } from './positions'
import { publishNotice } from './publishedNotices'
import { between, chance, turn } from './random'
import { addMessage, openConversation, SUPPORT_TEAM } from './support'
import { addTraderManagers } from './traderManagers'
import { limitReached, pastTrades, planPosition, playOut } from './tradePlans'
import { enterSafeMode, holdPosition } from './trading'
import { World, type WorldSettings } from './world'

export interface WorldSize {
  /** How many bots the demo trader has. */
  bots: number
  /** How many positions of the demo trader are open at the start. */
  openPositions: number
  /** On how many trading days before today there were trades. */
  historyDays: number
}

export const USUAL_SIZE: WorldSize = { bots: 9, openPositions: 14, historyDays: 30 }

const TRADER = accountId('Trader')
const ADMIN = accountId('Administrator')
const ENTERPRISE = accountId('Enterprise trader')
/** Accounts that have yet to connect a broker. The second one signed up before there were paper accounts. */
const NEWCOMERS = [12, 14]
const MINUTE = 60_000

const MARKETS = ['nifty_50', 'bank_nifty', 'sensex', 'nifty_50,bank_nifty', 'nifty_fin_service', 'nifty_mid_select']

const NAMES = [
  'Morning Momentum',
  'Bank Swing',
  'Sensex Scalper',
  'Two Index Trend',
  'Steady Financials',
  'Midcap Runner',
  'Expiry Hunter',
  'Quiet Range',
  'Afternoon Trend',
]

export function createWorld(settings: WorldSettings, size: WorldSize): World {
  const world = new World(settings)
  addPeople(world, size)
  addBots(world, size)
  addTrades(world, size)
  addNews(world)
  addChats(world)
  finishDay(world)
  addEarlierChanges(world)
  addBacktests(world)
  addEarlierRequests(world)
  addPaidPlans(world, world.people)
  addInvestments(world, size.historyDays)
  addOwnOrderManagers(world)
  addTraderManagers(world)
  addOutages(world)
  keepScaling(world)
  welcome(world, accountId('New user'))
  return world
}

function addPeople(world: World, size: WorldSize): void {
  for (const { id, name, email, password, role, planId } of demoAccounts) {
    const plan = id === TRADER && size.bots > 15 ? planOf(world, 4) : planOf(world, planId)
    world.people.push(
      createPerson({
        id,
        name,
        email,
        password,
        role,
        plan,
        isEnterpriseAllotted: id === ENTERPRISE,
      }),
    )
  }
  OTHER_NAMES.forEach((name, place) => {
    const email = `${name.toLowerCase().replace(' ', '.')}@orvixbot.example`
    world.people.push(createPerson({ id: 21 + place, name, email, password: '', plan: planOf(world, 1 + (place % 3)) }))
  })
  for (const person of world.people)
    person.last_login_at = new Date(world.now() - person.id * 60 * MINUTE).toISOString()
  for (const { id: userId, name } of world.people) {
    if (NEWCOMERS.includes(userId)) continue
    allotOrderManager(world, userId, -userId * 1_440 * MINUTE)
    world.brokerAccounts.push(
      createBrokerAccount({
        id: world.nextId(),
        userId,
        name: `${name.split(' ')[0]}'s account`,
        broker: 'upstox',
        key: `4f81c2d0-${userId}-77ab-e3`,
        secret: `made-up-${userId}`,
        providerId: `OB${userId}42`,
        sessionUntil: userId === ENTERPRISE ? 0 : world.now() + SESSION,
      }),
    )
  }
}

function addBots(world: World, size: WorldSize): void {
  const add = (userId: number, place: number, given: Partial<BotRecord> = {}) => {
    const enableMarkets = turn(place, MARKETS)
    const account = world.brokerAccounts.find((account) => account.userId === userId)
    world.bots.push({
      ...NEW_BOT,
      id: world.nextId(),
      userId,
      name: NAMES[place] ?? `Index Runner ${place + 1}`,
      status: true,
      strategies_id: 1 + (place % 4),
      isSellOn: place % 3 === 1,
      allowedLot: 1 + (place % 3),
      maxBudgetForBotAction: 100_000,
      safeModeTargetProfit: 40_000,
      enableMarkets,
      botTypeKey: indexOf(enableMarkets.split(',')[0]).key,
      demate_accounts_model_id: account?.id ?? null,
      ...given,
    })
  }
  const running = Math.max(1, size.bots - Math.ceil(size.bots / 4))
  const allowedOpenPosition = Math.max(1, Math.ceil(size.openPositions / running))
  for (let place = 0; place < size.bots; place++) {
    const isSafe = place === running
    add(TRADER, place, {
      allowedOpenPosition,
      isLive: place % 3 === 0,
      status: place < running || isSafe,
      hasPauseNewLotAdd: !isSafe,
      manualTradeOn: place % 3 === 0,
    })
  }
  for (let place = 0; place < 3; place++) add(ENTERPRISE, place, { isEnterprise: place > 0, isLive: place === 2 })
  add(ADMIN, 7)
  for (const { id } of world.people) if (id > 20) add(id, id % NAMES.length, { status: id % 4 !== 0 })
}

/**
 * Adds the trades of the first moment: those of the last days, and the open ones. They are planned first and added in
 * order of time, so that later ones have greater ids.
 */
function addTrades(world: World, size: WorldSize): void {
  const isRunning = (bot: BotRecord) => bot.status && bot.hasPauseNewLotAdd
  const others = world.bots.filter((bot) => bot.userId !== TRADER && isRunning(bot))
  const open = [
    ...openTrades(world, world.botsOf(TRADER).filter(isRunning), size.openPositions),
    ...openTrades(world, others, others.length),
  ]
  const closed = world.bots.flatMap((bot) => {
    const held = open.filter((trade) => trade.bot === bot)
    return closedTrades(world, bot, size, held)
  })
  const trades = [...closed, ...open].sort((one, other) => one.openedAt - other.openedAt)
  for (const trade of trades) holdPosition(world, trade)
}

/** The trades that a bot has opened and closed up to now, a few on each day, beside those that it still holds. */
function closedTrades(world: World, bot: BotRecord, size: WorldSize, open: readonly Position[]): Position[] {
  const now = world.time()
  const today = dayNumber(now)
  const elapsed = (now - sessionStart(today)) / MINUTE
  const perDay = Math.min(3, 60 / size.bots)
  const openings: number[] = []
  for (const day of [...tradingDaysUpTo(previousTradingDay(today), size.historyDays), today]) {
    for (let place = 0; place < Math.ceil(perDay); place++) {
      const draw = (what: number) => chance(world.seed, day, bot.id, place, what)
      if (draw(0) > perDay / Math.ceil(perDay)) continue
      const minutes = between(draw(1), 1, day === today ? Math.min(320, elapsed) : 320)
      openings.push(secondsAt(sessionStart(day) + minutes * MINUTE))
    }
  }
  return pastTrades(world, bot, openings, open).filter(({ dueAt }) => dueAt < now)
}

/** Opens `count` trades within the last minutes, for each bot in turn. */
function openTrades(world: World, bots: readonly BotRecord[], count: number): Position[] {
  const now = world.time()
  const longest = Math.min(40, (now - sessionStart(dayNumber(now))) / MINUTE)
  const trades: Position[] = []
  for (let place = 0; place < count && bots.length; place++) {
    const bot = turn(place, bots)
    const minutes = between(chance(world.seed, bots.length, place), 0, longest)
    const open = trades.filter((trade) => trade.bot === bot)
    const trade = openTrade(world, bot, minutes, open)
    const dueAt = secondsAt(now + between(chance(world.seed, bot.id, place), 1, 45) * MINUTE)
    if (trade) trades.push({ ...trade, dueAt })
  }
  return trades
}

/** A trade that a bot has opened so many minutes ago, or later if that one would have reached a limit by now. */
function openTrade(world: World, bot: BotRecord, minutes: number, open: readonly Position[]): Position | null {
  const now = world.time()
  const trade = planPosition(world, bot, secondsAt(now - minutes * MINUTE), open)
  if (!trade) return null
  const isOver = playOut(world, { ...trade, dueAt: now }).closedAtLimit ?? limitReached(world, trade, now)
  return isOver ? openTrade(world, bot, minutes * 0.8, open) : trade
}

const secondsAt = (time: number) => Math.round(time / 1000) * 1000

function addNews(world: World): void {
  const ago = (minutes: number) => new Date(world.now() - minutes * MINUTE).toISOString()
  const welcome = {
    title: 'Welcome to your trading desk',
    message: 'Your bots, positions and reports are all in one place.',
    channel_type: 'announcement',
    channel_name: 'Announcements',
    created_at: ago(3_000),
    is_pinned: true,
  } as const
  publishNotice(world, welcome, [TRADER]).readAt.set(TRADER, ago(2_900))
  const yesterday = previousTradingDay(dayNumber(world.time()))
  const read = { created_at: ago(1_000), is_read: true, read_at: ago(900) }
  const [best] = botPerformance(
    world,
    openedIn(world.positionsOf(TRADER), { from: yesterday, to: yesterday }),
    world.botsOf(TRADER),
  ).chartData.botPerformance.sort((one, other) => other.total_pnl - one.total_pnl)
  const bot = world.botsOf(TRADER).find(({ id }) => id === best?.bot_id)
  if (bot) tellTargetReached(world, bot, sessionEnd(yesterday) - 60 * MINUTE, read)
  tellDailyReport(world, TRADER, yesterday, read)
  notify(world, TRADER, {
    title: 'Weekly expiry today',
    message: 'Option prices move faster than usual in the last hour.',
    channel_type: 'market',
    channel_name: 'Market',
    created_at: ago(150),
  })
}

/** Adds a support chat that waits for an answer, so that its counter isn't 0, and one from last week. */
function addChats(world: World): void {
  const ago = (minutes: number) => new Date(world.now() - minutes * MINUTE).toISOString()
  const old = openConversation(world, TRADER, 'When do bots trade?')
  addMessage(world, old, TRADER, { message: 'Do my bots trade on Saturdays?', created_at: ago(8_000) })
  addMessage(world, old, SUPPORT_TEAM, {
    message: 'No, only on trading days from **9:15 am to 3:30 pm**.',
    created_at: ago(7_900),
  })
  old.status = 'closed'

  const chat = openConversation(world, TRADER, 'Two bots on one broker account')
  addMessage(world, chat, TRADER, {
    message: 'Can two of my bots trade through the same account?',
    created_at: ago(1_500),
  })
  addMessage(world, chat, SUPPORT_TEAM, {
    message: 'Yes. Each bot keeps to **its own budget**; the account only has to cover both.',
    action_buttons: [[{ text: 'That helps', callback: 'solved' }]],
    created_at: ago(1_440),
  })
  addMessage(world, chat, TRADER, { message: 'And what happens when one of them is paused?', created_at: ago(12) })
}

/** Adds a backtest that was completed, and one that was stopped half-way. */
function addBacktests(world: World): void {
  const [first, second] = world.botsOf(TRADER)
  const [older = 0, newer = 0] = tradingDaysUpTo(previousTradingDay(dayNumber(world.time())), 2)
  if (!first || !second) return
  const stopped = startBacktest(world, TRADER, { day: older, bots: [first], every: 93, runsBots: true })
  stopped.startedAt = world.now() - 26 * 60 * MINUTE
  stopped.stoppedAt = stopped.startedAt + REPLAY_TIME / 2
  const done = startBacktest(world, TRADER, { day: newer, bots: [first, second], every: 93, runsBots: true })
  done.startedAt = world.now() - 90 * MINUTE
}

/** Puts the trader's paused bot into safe mode, as if its target had been reached. */
function finishDay(world: World): void {
  const bot = world.botsOf(TRADER).find((bot) => !bot.hasPauseNewLotAdd)
  if (!bot) return
  const today = dayNumber(world.time())
  const own = world.positionsOf(TRADER).filter((position) => position.bot === bot)
  const todays = openedIn(own, { from: today, to: today })
  const { totalPnL } = bucketOf(world, todays)
  const target = Math.floor(Math.abs(totalPnL) / 100) * 100
  Object.assign(bot, totalPnL > 0 ? { safeModeTargetProfit: target } : { safeModeTargetLoss: target })
  const endedAt = Math.max(sessionStart(today), ...todays.map(({ closedAt }) => closedAt ?? 0))
  enterSafeMode(world, bot, endedAt, totalPnL > 0 ? 'safeMode' : 'safeModeLoss')
}
