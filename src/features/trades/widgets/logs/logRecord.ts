import { isRecord, recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import type { TradeLog, TradeLogData } from '@/types/tradeLog'

/** A trade's signal events, in the service's order. */
export const logsOf = ({ logs }: Trade): TradeLog[] => recordsOf(logs)

interface RecordOptions {
  /** Takes a close's `script` too: that names the contract, while the reasons of the close stand beside it. */
  unwrapClose?: boolean
}

/** Finds what the bot wrote down at an event; an empty record where it wrote nothing. */
export function logRecord({ type, data }: TradeLog, { unwrapClose = false }: RecordOptions = {}): TradeLogData {
  if (!isRecord(data)) return {}
  return isRecord(data.script) && (unwrapClose || type !== 'CLOSE') ? data.script : data
}

interface OrderPnlOptions {
  /** The order whose figure counts where both have one. */
  first?: 'openOrder' | 'closeOrder'
  /** Takes an empty figure for 0, and not for a missing one. */
  emptyIsZero?: boolean
}

/** Finds the P&L that the broker gave for the orders of an event. */
export function orderPnl(
  { orders }: TradeLogData,
  { first = 'openOrder', emptyIsZero = false }: OrderPnlOptions = {},
): number | undefined {
  const second = first === 'openOrder' ? 'closeOrder' : 'openOrder'
  return [orders?.[first], orders?.[second]]
    .filter((order) => order?.profitAndLoss !== undefined)
    .map((order) => toNumber(order?.profitAndLoss, emptyIsZero ? 0 : NaN))
    .find((pnl) => !Number.isNaN(pnl))
}

/** Works out what the position had gained at the option's price of an event. */
function ratePnl({ currentRate }: TradeLogData, trade: Trade): number | undefined {
  const rate = toNumber(currentRate, NaN)
  const openPrice = toNumber(trade.openLtp)
  if (Number.isNaN(rate) || openPrice <= 0) return undefined
  const gain = trade.isSell ? openPrice - rate : rate - openPrice
  return gain * (toNumber(trade.lotSize) || 1) * (toNumber(trade.unit) || 1)
}

export const logPnl = (record: TradeLogData, trade: Trade, options?: OrderPnlOptions) =>
  orderPnl(record, options) ?? ratePnl(record, trade)

/** Works out a P&L in percent of the invested money. */
export function shareOfInvest(pnl: number | undefined, { totalInvest }: Trade): number | undefined {
  const invested = toNumber(totalInvest)
  return pnl === undefined || invested <= 0 ? undefined : (pnl / invested) * 100
}
