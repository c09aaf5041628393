import { getMarketShortName, isMarketKey } from '@/shared/catalogues/markets'
import { compactSteps, formatMoney, formatPercent, percentOf, toNumber } from '@/shared/formats/formatters'
import { gradeOf, toneOf, type Tone } from '@/shared/formats/tones'
import type { AdminBotRow } from '@/types/remote/admin/bots'

const STEPS = compactSteps({ Cr: 2, L: 1, K: 1 })

/** Writes rupees in short: ₹1.25Cr, -₹3.4L, ₹12.5K, ₹950. */
export const compactMoney = (value: unknown) => formatMoney(toNumber(value), { steps: STEPS, decimals: 0 })

/** Writes rupees with their sign: +₹1,234.50. Zero has a plus, too. */
export const netAmount = (value: unknown) => formatMoney(value, { sign: 'always', missing: '₹0.00' })
export const netPercent = (value: unknown) => formatPercent(toNumber(value), { sign: 'aboveZero' })

/** The win rate in percent. Where the service sends none, it is worked out from the won and lost trades. */
export function winRateOf({ winRate, profitTradeCount, lossTradeCount }: AdminBotRow): number {
  const won = toNumber(profitTradeCount)
  const decided = won + toNumber(lossTradeCount)
  return toNumber(winRate, percentOf(won, decided))
}

const WIN_GRADES: readonly (readonly [number, Tone])[] = [
  [60, 'profit'],
  [40, 'warn'],
  [-Infinity, 'loss'],
]
export const winTone = (rate: unknown) => gradeOf(rate, WIN_GRADES)

/** Short names of a bot's markets, also of those that the client doesn't know. */
export const marketTags = ({ enableMarkets }: AdminBotRow) =>
  (enableMarkets ?? '')
    .split(',')
    .map((key) => key.trim())
    .filter(Boolean)
    .map((key) => (isMarketKey(key) ? getMarketShortName(key) : key.slice(0, 4).toUpperCase()))

export const isInSafeMode = ({ hasPauseNewLotAdd }: AdminBotRow) => hasPauseNewLotAdd === false

const TRENDS: Partial<Record<Tone, string>> = { profit: 'trending_up', loss: 'trending_down' }

/** The icon and colour for how a bot is doing. */
export function standingOf({ status, netProfitAndLoss }: AdminBotRow): { icon: string; tone: Tone } {
  if (!status) return { icon: 'power_settings_new', tone: 'neutral' }
  const tone = toneOf(netProfitAndLoss)
  return { icon: TRENDS[tone] ?? 'trending_flat', tone }
}
