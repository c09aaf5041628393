import { formatMoney, formatNumber, formatPercent, money, percentOf, toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Trade } from '@/types/trade'
import { lastPrice } from './pricePath'

export interface ReelCell {
  label: string
  value: string
  tone?: Tone
  note?: string
}

const isKnown = (value: unknown) => value !== undefined && value !== null
const amount = (value: unknown) => formatMoney(toNumber(value))
const share = (part: number, whole: number) => formatPercent(percentOf(part, whole), { sign: 'always' })

export const isRecordId = (id: unknown): boolean => typeof id === 'number' && Number.isFinite(id) && id > 0

export const outcomeOf = ({ hasProfit }: Trade): Tone => (hasProfit ? 'profit' : 'loss')

export const optionType = ({ derivativeName }: Trade): string => /\b(CE|PE)\b/.exec(derivativeName ?? '')?.[1] ?? '—'

export function holdingText({ holdingInMinutes }: Trade): string {
  const minutes = Math.round(toNumber(holdingInMinutes))
  const hours = Math.floor(minutes / 60)
  const rest = minutes % 60
  if (!hours) return `${rest}m holding`
  return rest ? `${hours}h ${rest}m holding` : `${hours}h holding`
}

function quantityText({ lotSize, unit }: Trade): string {
  const quantity = toNumber(lotSize) * toNumber(unit)
  return quantity > 0 ? formatNumber(quantity) : String(unit ?? 0)
}

/** Writes the trade's net P&L, also in percent, and what came back of the invested money. */
export function resultOf(trade: Trade) {
  const net = toNumber(trade.totalPNL)
  const invested = toNumber(trade.totalInvest)
  return {
    net: money.signed(net),
    percent: share(net, invested),
    invested: amount(invested),
    returned: amount(trade.totalReturn ?? invested + net),
  }
}

export function priceChange(trade: Trade): string {
  const open = toNumber(trade.openLtp)
  const change = lastPrice(trade) - open
  return `${money.signed(change)} (${share(change, open)})`
}

/** Writes how far the highest and the lowest price lie apart; undefined when one is missing. */
export const priceRange = ({ maxPrice, minPrice }: Trade): string | undefined =>
  isKnown(maxPrice) && isKnown(minPrice) ? amount(Math.abs(toNumber(maxPrice) - toNumber(minPrice))) : undefined

export function detailCells(trade: Trade): ReelCell[] {
  const { isOrderClosed, openAtTime, closedAtTime, openAtDate } = trade
  return [
    { label: 'Invested', value: amount(trade.totalInvest), note: `${quantityText(trade)} qty` },
    { label: 'Entry', value: amount(trade.openLtp), note: openAtTime },
    {
      label: isOrderClosed ? 'Exit' : 'Current',
      value: amount(lastPrice(trade)),
      tone: outcomeOf(trade),
      note: closedAtTime ?? undefined,
    },
    { label: 'Holding', value: holdingText(trade), note: openAtDate },
  ]
}

function peakNote(percent: unknown, at?: string | null, sign?: 'always'): string | undefined {
  const known = formatPercent(percent, { decimals: 1, sign, missing: '' })
  return known && (at ? `${known} · ${at}` : known)
}

/** The highest and the lowest P&L while the trade was open. */
export function profitPeaks(trade: Trade): ReelCell[] {
  const { maxProfit, minProfit } = trade
  const worst = toNumber(minProfit)
  const cells: ReelCell[] = []
  if (isKnown(maxProfit)) {
    cells.push({
      label: 'Best profit',
      value: formatMoney(maxProfit, { sign: 'always' }),
      tone: 'profit',
      note: peakNote(trade.maxProfitPercentage, trade.maxProfitAt, 'always'),
    })
  }
  if (isKnown(minProfit)) {
    cells.push({
      label: 'Worst',
      value: formatMoney(Math.abs(worst), { sign: worst >= 0 ? 'always' : 'never' }),
      tone: 'loss',
      note: peakNote(trade.minProfitPercentage, trade.minProfitAt),
    })
  }
  return cells
}

export function pricePeaks(trade: Trade): ReelCell[] {
  const { minPrice, maxPrice, minPriceAt, maxPriceAt, costAtOpenLtp, unit } = trade
  if (!isKnown(minPrice) && !isKnown(maxPrice)) return []
  return [
    { label: 'Low price', value: amount(minPrice), tone: 'loss', note: minPriceAt ?? undefined },
    { label: 'High price', value: amount(maxPrice), tone: 'profit', note: maxPriceAt ?? undefined },
    isKnown(costAtOpenLtp)
      ? { label: 'Cost at open', value: amount(costAtOpenLtp), note: 'per lot' }
      : { label: 'Qty', value: quantityText(trade), note: `units: ${unit ?? 0}` },
  ]
}
