import { toNumber } from '@/shared/formats/formatters'
import type { Bot } from '@/types/bot'

const RANKED = 8

export interface Ranking {
  top: Bot[]
  worst: Bot[]
}

/**
 * Ranks the bots that have traded: `top` begins with the best, `worst` with the worst. Of few bots, some are in both.
 */
export function rankBots(bots: readonly Bot[]): Ranking {
  const traded = bots
    .filter(({ tradeCount }) => toNumber(tradeCount) > 0)
    .sort((one, other) => toNumber(other.netProfitAndLoss) - toNumber(one.netProfitAndLoss))
  return { top: traded.slice(0, RANKED), worst: traded.slice(-RANKED).reverse() }
}

export interface BotTypeGroup {
  name: string
  count: number
  totalPnl: number
}

export function groupByBotType(bots: readonly Bot[]): BotTypeGroup[] {
  const groups = new Map<string, BotTypeGroup>()
  for (const { botTypeName, netProfitAndLoss } of bots) {
    const name = botTypeName || 'Unknown'
    const { count, totalPnl } = groups.get(name) ?? { count: 0, totalPnl: 0 }
    groups.set(name, { name, count: count + 1, totalPnl: totalPnl + toNumber(netProfitAndLoss) })
  }
  return [...groups.values()]
}
