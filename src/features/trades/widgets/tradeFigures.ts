import { toNumber } from '@/shared/formats/formatters'
import type { Numeric } from '@/types/api'
import type { MarketKey } from '@/types/market'
import type { Trade } from '@/types/trade'

/** Rupees taken off an open position's value, whatever its direction. */
export const FLAT_TRADE_FEE = 47

type PriceField = 'currentLtp' | 'maxPrice' | 'openLtp'

interface EstimateOptions {
  /**
   * The fields that may hold the position's price, in their order. The first one present counts, even with a price of
   * 0.
   */
  priceFrom?: readonly PriceField[]
}

interface NetPnlOptions extends EstimateOptions {
  /** Accepts an open trade's `totalPNL` as the service's figure even when it came as a text. */
  textCounts?: boolean
  /**
   * Estimates an open trade even where the service sent a figure. That figure is used only where no estimate can be
   * made.
   */
  preferEstimate?: boolean
}

const PRICES = ['currentLtp', 'maxPrice', 'openLtp'] as const

/** Estimates the net P&L of an open trade from its price; undefined where figures are missing. */
function OpenTradeEstimate(trade: Trade, { priceFrom = PRICES }: EstimateOptions = {}): number | undefined {
  const price = toNumber(
    priceFrom.map((field) => trade[field]).find((value) => value !== undefined && value !== null),
    NaN,
  )
  const quantity = toNumber(trade.lotSize) * toNumber(trade.unit)
  const invested = toNumber(trade.totalInvest)
  if (Number.isNaN(price) || !quantity || !invested) return undefined
  const value = price * quantity - FLAT_TRADE_FEE
  return trade.isSell ? invested - value : value - invested
}

/** The service's own figure, without an estimate. */
export const serverPnl = (trade?: Trade | null) => toNumber(trade?.totalPNL)

export function tradeNetPnl(
  trade?: Trade | null,
  { textCounts = false, preferEstimate = false, ...options }: NetPnlOptions = {},
): number {
  if (!trade) return 0
  if (preferEstimate && !trade.isOrderClosed) return OpenTradeEstimate(trade, options) ?? serverPnl(trade)
  const known = textCounts ? toNumber(trade.totalPNL, NaN) : trade.totalPNL
  if (trade.isOrderClosed || (typeof known === 'number' && Number.isFinite(known))) return serverPnl(trade)
  return OpenTradeEstimate(trade, options) ?? 0
}

/** Writes the return in percent, with two decimals and without the percent sign. */
export function tradeReturnPercent(trade: Trade | null | undefined, netPnl: number): string {
  const invested = toNumber(trade?.totalInvest)
  return invested ? ((netPnl / invested) * 100).toFixed(2) : '0.00'
}

/**
 * Works out what comes back of the invested money. For a sell, the user's own cards show the P&L alone and enterprise
 * cards the sum of both.
 */
export function tradeReturnAmount(trade: Trade, netPnl: number, variant: 'card' | 'enterprise' = 'card'): number {
  const returned = toNumber(trade.totalReturn, NaN)
  if (trade.isOrderClosed && !Number.isNaN(returned)) return returned
  return variant === 'card' && trade.isSell ? netPnl : toNumber(trade.totalInvest) + netPnl
}

const DAY = 86_400
const DAYS_AND_SMALLER = [
  ['d', DAY],
  ['h', 3_600],
  ['m', 60],
  ['s', 1],
] as const
const YEARS_AND_SMALLER = [['y', 365 * DAY], ['mo', 30 * DAY], ...DAYS_AND_SMALLER] as const

function formatHoldingTime(minutes: unknown, units: readonly (readonly [unit: string, seconds: number])[]): string {
  // Minutes carry fractions: 1.15 minutes are 69 seconds, though their product is a hair less.
  let rest = Math.max(0, Math.floor(toNumber(minutes) * 60 + 1e-6))
  const parts: string[] = []
  for (const [unit, seconds] of units) {
    const count = Math.floor(rest / seconds)
    if (count > 0) parts.push(`${count}${unit}`)
    rest -= count * seconds
  }
  return parts.join(' ') || '0s'
}

export const formatCardHoldingTime = (minutes?: Numeric | null) => formatHoldingTime(minutes, YEARS_AND_SMALLER)

export const formatEnterpriseHoldingTime = (minutes?: Numeric | null) => formatHoldingTime(minutes, DAYS_AND_SMALLER)

/** Writes how long a position of one day was held, with hours as the largest unit. */
export const formatOpenHoldingTime = (minutes?: Numeric | null) => formatHoldingTime(minutes, DAYS_AND_SMALLER.slice(1))

/** Markets by a pattern in the contract's name. The first match wins, as "NIFTY" stands in nearly all names. */
const MARKET_NAMES: readonly (readonly [RegExp, MarketKey])[] = [
  [/BANK NIFTY|^BANKNIFTY/, 'bank_nifty'],
  [/NIFTY MID|^MIDCPNIFTY/, 'nifty_mid_select'],
  [/NIFTY FIN|FINNIFTY/, 'nifty_fin_service'],
  [/SENSEX/, 'sensex'],
  [/NIFTY/, 'nifty_50'],
]

export function marketKeyFromDerivativeName(name?: string | null): MarketKey | undefined {
  const upper = (name ?? '').toUpperCase()
  return MARKET_NAMES.find(([pattern]) => pattern.test(upper))?.[1]
}

export function optionTypeFromDerivativeName(name?: string | null): 'CE' | 'PE' | undefined {
  const upper = (name ?? '').toUpperCase()
  if (upper.includes(' CE ')) return 'CE'
  return upper.includes(' PE ') ? 'PE' : undefined
}
