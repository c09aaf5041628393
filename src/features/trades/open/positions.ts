import { percentOf, toNumber } from '@/shared/formats/formatters'
import type { MarketOpenCount } from '@/types/market'
import type { PnlBucket } from '@/types/snapshot'
import type { Trade } from '@/types/trade'
import { tradeNetPnl } from '../widgets/tradeFigures'
import {
  groupLabelOf,
  indexNameOf,
  marketLabelOf,
  tradeOptionType,
  type MarketLabel,
  type OptionType,
} from './tradeMarkets'

/** An open trade with what is worked out from it. */
export interface Position {
  readonly id: number
  readonly trade: Trade
  readonly pnl: number
  readonly invested: number
  readonly group: string
  /** The market of the trade's index, by the labels that the account's summary uses. */
  readonly market: MarketLabel | undefined
  /** Like `market`, but told from the bot's type where the record names no index. */
  readonly likelyMarket: MarketLabel | undefined
  readonly optionType: OptionType | undefined
}

const known = new WeakMap<Trade, Position>()

/** Works out each record once, however often the list is drawn: records are replaced, never changed. */
function positionOf(trade: Trade): Position {
  const held = known.get(trade)
  if (held) return held
  const position = {
    id: trade.id,
    trade,
    pnl: tradeNetPnl(trade),
    invested: toNumber(trade.totalInvest),
    group: groupLabelOf(trade),
    market: marketLabelOf(trade.baseDerivativeName),
    likelyMarket: marketLabelOf(indexNameOf(trade)),
    optionType: tradeOptionType(trade),
  }
  known.set(trade, position)
  return position
}

export const openPositions = (trades: readonly Trade[]): Position[] =>
  trades.filter(({ isOrderClosed }) => isOrderClosed !== true).map(positionOf)

type Order = (one: Position, other: Position) => number

export const SORTS = {
  pnl: { label: 'Sort by P&L', order: (one, other) => one.pnl - other.pnl },
  invest: { label: 'Sort by Invested', order: (one, other) => one.invested - other.invested },
  holding: {
    label: 'Sort by Holding',
    order: ({ trade: one }, { trade: other }) => toNumber(one.holdingInMinutes) - toNumber(other.holdingInMinutes),
  },
  name: {
    label: 'Sort by Name',
    order: ({ trade: one }, { trade: other }) => names.compare(one.derivativeName ?? '', other.derivativeName ?? ''),
  },
} satisfies Record<string, { label: string; order: Order }>
export type SortKey = keyof typeof SORTS

const names = new Intl.Collator()

/** Puts the present positions in the places they had before. New ones go to the end. */
export function inPlacesOf(before: readonly Position[], present: readonly Position[]): Position[] {
  const byId = new Map(present.map((position) => [position.id, position]))
  const kept: Position[] = []
  for (const { id } of before) {
    const position = byId.get(id)
    if (!position) continue
    kept.push(position)
    byId.delete(id)
  }
  return [...kept, ...byId.values()]
}

export interface PositionGroup {
  label: string
  positions: Position[]
  pnl: number
}

const GROUP_ORDER = ['NIFTY', 'BANKNIFTY', 'BSE SENSEX', 'Other']
const rankOf = ({ label }: PositionGroup) => (GROUP_ORDER.includes(label) ? GROUP_ORDER.indexOf(label) : 99)

export function groupsOf(positions: readonly Position[]): PositionGroup[] {
  const groups = new Map<string, PositionGroup>()
  for (const position of positions) {
    const group = groups.get(position.group) ?? { label: position.group, positions: [], pnl: 0 }
    groups.set(position.group, group)
    group.positions.push(position)
    group.pnl += position.pnl
  }
  return [...groups.values()].sort((one, other) => rankOf(one) - rankOf(other))
}

export interface Totals {
  count: number
  profitable: number
  losing: number
  pnl: number
  invested: number
}

export function totalsOf(positions: readonly Position[]): Totals {
  const totals = { count: positions.length, profitable: 0, losing: 0, pnl: 0, invested: 0 }
  for (const { pnl, invested } of positions) {
    if (pnl > 0) totals.profitable += 1
    if (pnl < 0) totals.losing += 1
    totals.pnl += pnl
    totals.invested += invested
  }
  return totals
}

/**
 * The service's figures for the open positions are as old as its last answer. While the list holds as many positions as
 * the service counts, the list's own sums take their place: they move with the rows below them.
 */
export function currentBucket(told: Partial<PnlBucket>, own: Totals): Partial<PnlBucket> {
  if (toNumber(told.totalTrades) !== own.count) return told
  return {
    ...told,
    capital: own.invested,
    totalPnL: own.pnl,
    totalPnLInPercentage: percentOf(own.pnl, own.invested),
    positiveTradeCount: own.profitable,
    negativeTradeCount: own.losing,
    win_rate: undefined,
  }
}

/** Counts the open positions of each market, the largest number first. */
export function openCountsOf(positions: readonly Position[]): MarketOpenCount[] {
  const counts = new Map<string, MarketOpenCount>()
  for (const { market: label, pnl } of positions) {
    if (!label) continue
    const count = counts.get(label) ?? { label, count: 0, positiveCount: 0, negativeCount: 0 }
    counts.set(label, count)
    count.count += 1
    if (pnl > 0) count.positiveCount += 1
    if (pnl < 0) count.negativeCount += 1
  }
  return [...counts.values()].sort((one, other) => other.count - one.count || names.compare(one.label, other.label))
}

export const marketNamesOf = (positions: readonly Position[]): string[] =>
  [...new Set(positions.map(({ trade }) => indexNameOf(trade)).filter(Boolean))].sort()

export const isOfMarket = ({ trade }: Position, name: string) => indexNameOf(trade).toUpperCase() === name.toUpperCase()
