import type { MarketQuote } from '@/types/market'
import type { PlanAnswer } from '@/types/plan'
import type { AccountSnapshot } from '@/types/snapshot'
import type { Call } from '../http/context'
import { dayNumber, dayText, holidayOn, longDate, shortDate } from '../world/calendar'
import { bucketOf, bucketsOf, isOpen, openedIn } from '../world/figures'
import { indexOf, INDICES } from '../world/indices'
import { liveTerms } from '../world/people'
import { quoteOf, seriesOf } from '../world/quotes'
import type { World } from '../world/world'
import { billingMethods } from './billing'
import { tokenOf } from './broker'
import { rangeIn } from './lists'
import { marketMethods } from './markets'
import { paymentMethods } from './payments'
import { profileMethods } from './profile'
import { walletMethods } from './wallet'
import type { Serves } from '../http/serves'

function getDashboard({ world, user, args, origin }: Call): { data: AccountSnapshot } {
  const today = dayNumber(world.time())
  const positions = world.positionsOf(user.id)
  const todays = openedIn(positions, { from: today, to: today })
  const strip = { today: bucketsOf(world, todays), overall: bucketsOf(world, positions) }
  const bots = world.botsOf(user.id)
  const token = tokenOf(world, user.id, origin)
  return {
    data: {
      accountId: user.id,
      userName: user.name,
      userRole: user.role,
      ...liveTerms(user, world.now()),
      planId: user.plan?.id ?? null,
      planName: user.plan?.name ?? null,
      isMarketOpen: true,
      todayDate: dayText(today),
      isAccessTokenValid: token.isValid,
      userTokenValidateUrl: token.isValid ? null : token.validateUrl,
      isEnterpriseAllotted: user.isEnterpriseAllotted,
      botsCount: bots.length,
      activeBotsCount: bots.filter((bot) => bot.status).length,
      demateAccountsCount: world.accountsAtBrokersOf(user.id).length,
      totalOpenTrades: positions.filter(isOpen).length,
      todayTotalTrades: todays.length,
      ...(args.text('for') === 'today' ? strip.today : strip.overall),
      dashboardStrip: strip,
      market: marketQuotes(world),
      openTradesByMarket: openByMarket(world, user.id),
    },
  }
}

function getPlan({ world, user }: Call): { data: PlanAnswer } {
  const { plan } = user
  return {
    data: {
      ...liveTerms(user, world.now()),
      planId: plan?.id,
      planName: plan?.name,
      cost: plan?.cost,
      validityInDays: plan?.validityInDays,
      maxBotLimit: plan?.maxBotLimit,
      limit: plan?.limit,
    },
  }
}

const marketQuotes = (world: World): MarketQuote[] =>
  INDICES.filter(({ key }) => world.markets.has(key)).map((index) => quoteOf(world, index))

/** Open trades are counted by these groups of indices: the smaller Nifty indices count as Nifty. */
const COUNTED_TOGETHER = [['nifty_50', 'nifty_fin_service', 'nifty_mid_select'], ['bank_nifty'], ['sensex']]

function openByMarket(world: World, userId: number) {
  const open = world.positionsOf(userId).filter(isOpen)
  return COUNTED_TOGETHER.flatMap((keys) => {
    const bucket = bucketOf(
      world,
      open.filter(({ contract }) => keys.includes(contract.index.key)),
    )
    const { totalTrades: count, positiveTradeCount: positiveCount, negativeTradeCount: negativeCount } = bucket
    return count ? [{ label: indexOf(keys[0]).label, count, positiveCount, negativeCount }] : []
  })
}

const SERIES = { nifty: 'nifty_50', bankNifty: 'bank_nifty', sensex: 'sensex' }

function getMarketIndexTimeLogs({ world, args }: Call) {
  const series = Object.entries(SERIES).flatMap(([name, key]) =>
    INDICES.filter((index) => index.key === key).map((index) => [name, seriesOf(world, index, rangeIn(args))] as const),
  )
  return { data: Object.fromEntries(series) }
}

function getNextMarketHolidays({ world }: Call) {
  const today = dayNumber(world.time())
  const days = Array.from({ length: 366 }, (_, ahead) => today + ahead).filter(holidayOn)
  return {
    is_today_holiday: Boolean(holidayOn(today)),
    data: days.slice(0, 6).map((day) => ({
      id: day,
      name: holidayOn(day) ?? '',
      date: dayText(day),
      date_formatted: shortDate(day),
      date_formatted_full: longDate(day),
      days_away: day - today,
    })),
  }
}

const getUiTourState = ({ user }: Call) => ({ data: { tours: user.seenTours } })

function markUiTourSeen({ world, user, args }: Call) {
  const key = args.text('tour_key')
  if (key) user.seenTours[key] = { status: args.text('status') ?? 'completed', at: new Date(world.now()).toISOString() }
  return { success: true }
}

export const users: Serves<'users'> = {
  ...billingMethods,
  ...marketMethods,
  ...paymentMethods,
  ...profileMethods,
  ...walletMethods,
  getDashboard: { flat: getDashboard },
  getPlan: { flat: getPlan },
  getMarketIndexTimeLogs: { nested: getMarketIndexTimeLogs },
  getNextMarketHolidays: { nested: getNextMarketHolidays },
  getUiTourState: { flat: getUiTourState },
  markUiTourSeen: { nested: markUiTourSeen },
}
