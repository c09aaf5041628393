import { formatNumber, formatPercent, formatRupee } from '@/shared/formats/formatters'

type Unit = 'rupees' | 'minutes'

/** The values that bots weigh before they close a trade, by their keys in the log. */
const DECISIONS: Partial<Record<string, readonly [label: string, unit?: Unit]>> = {
  currentPnl: ['Current P&L', 'rupees'],
  pnlPercent: ['P&L %'],
  totalInvest: ['Invested', 'rupees'],
  brokerage: ['Brokerage', 'rupees'],
  barMinProfit: ['Bar-min profit threshold', 'rupees'],
  targetProfit: ['Target profit', 'rupees'],
  halfTargetProfit: ['Half target profit', 'rupees'],
  minProfit: ['Min profit', 'rupees'],
  targetMaxProfit: ['Max target profit', 'rupees'],
  flatTargetProfit: ['Flat target profit', 'rupees'],
  flatHalfTargetProfit: ['Flat half target', 'rupees'],
  flatMinProfit: ['Flat min target', 'rupees'],
  maxTargetLoss: ['Max target loss', 'rupees'],
  maxProfit: ['Max profit seen', 'rupees'],
  minProfitSnap: ['Min profit seen', 'rupees'],
  maxProfitPercent: ['Max profit %'],
  maxPrice: ['Max price seen', 'rupees'],
  minPrice: ['Min price seen', 'rupees'],
  openLtp: ['Open LTP', 'rupees'],
  maxRegisterPrice: ['Max register price', 'rupees'],
  diffOfLastMaxProfitRegister: ['Minutes since max profit'],
  diffOfLastMaxPriceRegister: ['Pts since max price'],
  priceCompare: ['Price-drop threshold', 'rupees'],
  maxProfitStaleMinutes: ['Stale-profit minutes', 'minutes'],
  harshCheckMinutes: ['Harsh-check minutes', 'minutes'],
  compareTime: ['Compare time (min)', 'minutes'],
  marketRemainingMinutes: ['Market time remaining', 'minutes'],
  holdingMinutes: ['Holding time', 'minutes'],
  upTrendCount: ['Up trend count'],
  downTrendCount: ['Down trend count'],
  upUnit: ['Up unit'],
  downUnit: ['Down unit'],
  upTrend: ['Up trend'],
  downTrend: ['Down trend'],
  upTrendUnit: ['Up trend unit'],
  downTrendUnit: ['Down trend unit'],
  averageMovement: ['Average movement'],
  netChange: ['Net change', 'rupees'],
  exitIfLossInLast: ['Exit-loss minutes', 'minutes'],
  minProfitPercentage: ['Min profit %'],
  maxSlipPercentage: ['Max slippage %'],
  maxHedge: ['Max hedge'],
  currentRate: ['Current rate', 'rupees'],
  askP: ['Ask price', 'rupees'],
  bidP: ['Bid price', 'rupees'],
  cost: ['Cost', 'rupees'],
  breakevenFloor: ['Breakeven floor', 'rupees'],
  breakevenFloorArmed: ['Floor armed'],
  breakevenFloorReason: ['Floor reason'],
  armed: ['Floor armed'],
  floor: ['Breakeven floor', 'rupees'],
  prevented: ['Close prevented'],
  reason: ['Reason'],
  pnl: ['P&L', 'rupees'],
  trendFavorable: ['Trend favorable'],
  tradeVeryYoung: ['Young trade'],
  neverInProfit: ['Never in profit'],
  erosionSignalCount: ['Erosion signals'],
  tieredLossExitReason: ['Tiered exit reason'],
  trailingStop: ['Trailing stop'],
  currentProfitAndLoss: ['Current P&L', 'rupees'],
}

/**
 * Writes a key in words: `isTargetProfitCrossed` becomes "Is Target Profit Crossed", `my_custom:rule` "My custom rule".
 */
export function readableKey(key: string): string {
  const words = key
    .replace(/[:_]/g, ' ')
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/ +/g, ' ')
  return words.charAt(0).toUpperCase() + words.slice(1)
}

const entryOf = (key: string) => (Object.hasOwn(DECISIONS, key) ? DECISIONS[key] : undefined)

export const decisionLabel = (key: string): string => entryOf(key)?.[0] ?? readableKey(key)

/** Writes a value with its unit. Amounts that came as texts count as numbers too. */
export function decisionText(key: string, value: unknown): string {
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  const unit = entryOf(key)?.[1]
  const number = typeof value === 'number' || unit ? Number(value) : NaN
  if (Number.isNaN(number)) return String(value)
  if (unit === 'minutes') return `${formatNumber(number, { decimals: [0, 1] })} min`
  if (/percent/i.test(key)) return formatPercent(number)
  return unit === 'rupees' ? formatRupee(number) : formatNumber(number)
}
