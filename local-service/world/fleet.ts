import type { BotBreakdown, ProfitableDaysBot, SafeModeSpikes } from '@/types/fleet'
import type { TodaysBots } from '@/types/platform'
import { positionsByBot } from './botRecord'
import type { BotRecord } from './bots'
import { dayNumber, daysUpTo, isTradingDay, sessionStart, shortDate, timeText } from './calendar'
import { bucketOf, isOpen, openedIn, percentOf, sumOf } from './figures'
import { groupBy } from './groupBy'
import { indexOf } from './indices'
import { isStaff } from './people'
import { pnlAt, type Position } from './positions'
import { tradingDaysOf } from './tradingDays'
import type { World } from './world'

const all = (world: World) => [...world.positions.values()]
const hasConverted = ({ safeModeConversionType: why }: BotRecord) => why === 'safeMode' || why === 'safeModeLoss'

/** Counts the bots that the staff's list shows. */
export function breakdownOf(world: World): BotBreakdown {
  const { bots } = world
  const count = (isCounted: (bot: BotRecord) => boolean) => bots.filter(isCounted).length
  const holders = new Set(
    all(world)
      .filter(isOpen)
      .map(({ bot }) => bot),
  )
  const active = count(({ status }) => status)
  const live = count(({ isLive }) => isLive)
  return {
    totalBotsAll: bots.length,
    activeBots: active,
    inactiveBots: bots.length - active,
    liveBots: live,
    paperBots: bots.length - live,
    rootBots: count(({ userId }) => {
      const owner = world.person(userId)
      return owner !== undefined && isStaff(owner)
    }),
    multiMarketBots: count(({ enableMarkets }) => enableMarkets.includes(',')),
    botsWithOpenTrades: count((bot) => holders.has(bot)),
    safeModeAutoBots: count(({ hasPauseNewLotAdd }) => !hasPauseNewLotAdd),
    safeModeConvertedBotCount: count(hasConverted),
    safeModeProfitCount: count(({ safeModeConversionType }) => safeModeConversionType === 'safeMode'),
    safeModeLossCount: count(({ safeModeConversionType }) => safeModeConversionType === 'safeModeLoss'),
    safeModeExcludedBots: count((bot) => !Number(bot.safeModeTargetProfit) && !Number(bot.safeModeTargetLoss)),
  }
}

export function todaysBots(world: World): TodaysBots {
  const today = dayNumber(world.time())
  const byBot = positionsByBot(openedIn(all(world), { from: today, to: today }))
  const results = [...byBot.values()].map((own) => bucketOf(world, own).totalPnL)
  const inProfit = results.filter((pnl) => pnl > 0).length
  const inLoss = results.filter((pnl) => pnl < 0).length
  return {
    total: results.length,
    inProfit,
    inLoss,
    breakeven: results.length - inProfit - inLoss,
    noTrade: world.bots.filter((bot) => bot.status && !byBot.has(bot)).length,
    winRate: percentOf(inProfit, results.length),
    totalPnl: sumOf(results),
  }
}

interface Spike {
  at: number
  isGain: boolean
}

/** The change of a bot's result, in rupees, that puts it into safe mode. */
const SWING = 12_000

/**
 * The bots that went into safe mode on a day. For today they are known; for former days, a bot's first large swing
 * counts.
 */
function spikesOn(world: World, day: number, positions: Position[]): Spike[] {
  if (day === dayNumber(world.time())) {
    return world.bots.filter(hasConverted).map(({ safeModeActivatedAt, safeModeConversionType }) => ({
      at: Date.parse(safeModeActivatedAt ?? ''),
      isGain: safeModeConversionType === 'safeMode',
    }))
  }
  return [...positionsByBot(positions).values()].flatMap((own) => {
    let booked = 0
    for (const position of [...own].sort((one, other) => Number(one.closedAt) - Number(other.closedAt))) {
      booked += pnlAt(position, world.prices, world.time())
      if (Math.abs(booked) >= SWING) return [{ at: Number(position.closedAt), isGain: booked > 0 }]
    }
    return []
  })
}

const HOUR = 3_600_000
const SESSION_HOURS = 7

/** Bots that went into safe mode, by hours for today alone, else by trading days. */
export function spikesOf(world: World, count: number): SafeModeSpikes {
  const today = dayNumber(world.time())
  const byDay = new Map(groupBy(all(world), ({ openedAt }) => dayNumber(openedAt)))
  const days = daysUpTo(today, count).filter((day) => day === today || isTradingDay(day))
  const spikes = days.flatMap((day) => spikesOn(world, day, byDay.get(day) ?? []))

  const slots =
    count > 1
      ? days.map((day) => ({ label: shortDate(day).slice(0, -5), holds: (at: number) => dayNumber(at) === day }))
      : Array.from({ length: SESSION_HOURS }, (_, place) => {
          const from = sessionStart(today) + place * HOUR
          const [time = '', half] = timeText(from).split(' ')
          return { label: `${time.slice(0, -3)} ${half}`, holds: (at: number) => at >= from && at < from + HOUR }
        })
  const counted = (some: Spike[]) => {
    const positive = some.filter(({ isGain }) => isGain).length
    return { positive, negative: some.length - positive }
  }
  return {
    buckets: slots.map(({ label, holds }) => ({ label, ...counted(spikes.filter(({ at }) => holds(at))) })),
    totals: { ...counted(spikes), total: spikes.length },
  }
}

/** The bots with the most days in profit, the best first. */
export function profitableDaysBots(world: World, limit: number): ProfitableDaysBot[] {
  return [...positionsByBot(all(world))]
    .map(([bot, own]) => {
      const results = tradingDaysOf(world, own).map(({ pnl }) => pnl)
      const profitDays = results.filter((pnl) => pnl > 0).length
      return {
        id: bot.id,
        name: bot.name,
        userId: bot.userId,
        userName: world.person(bot.userId)?.name,
        botTypeName: indexOf(bot.botTypeKey).name,
        profitDays,
        lossDays: results.filter((pnl) => pnl < 0).length,
        totalDays: results.length,
        dayWinRate: percentOf(profitDays, results.length),
        netProfitAndLoss: sumOf(results),
      }
    })
    .sort((one, other) => other.profitDays - one.profitDays || other.netProfitAndLoss - one.netProfitAndLoss)
    .slice(0, limit)
}
