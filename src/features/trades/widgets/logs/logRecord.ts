import { isRecord, recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import type { TradeLog, TradeLogData } from '@/types/tradeLog'

/** A trade's signal events, in the service's order. */
export const logsOf = ({ logs }: Trade): TradeLog[] => recordsOf(logs)

interface RecordOptions {
  /** Look into a close's `script` too: it names the contract, while the reasons of the close stand beside it. */
  unwrapClose?: boolean
}

/** What the bot wrote down at an event; an empty record where it wrote nothing. */
export function logRecord({ type, data }: TradeLog, { unwrapClose = false }: RecordOptions = {}): TradeLogData {
  if (!isRecord(data)) return {}
  return isRecord(data.script) && (unwrapClose || type !== 'CLOSE') ? data.script : data
}

interface OrderPnlOptions {
  /** Whose figure counts where both orders have one. */
  first?: 'openOrder' | 'closeOrder'
  /** Take a figure that came empty for 0, and not for none. */
  emptyIsZero?: boolean
}

/** The P&L that the broker gave for the orders of an event. */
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

/** What the position had gained at the option's price of an event. */
function ratePnl({ currentRate }: TradeLogData, trade: Trade): number | undefined {
  const rate = toNumber(currentRate, NaN)
  const openPrice = toNumber(trade.openLtp)
  if (Number.isNaN(rate) || openPrice <= 0) return undefined
  const gain = trade.isSell ? openPrice - rate : rate - openPrice
  return gain * (toNumber(trade.lotSize) || 1) * (toNumber(trade.unit) || 1)
}

export const logPnl = (record: TradeLogData, trade: Trade, options?: OrderPnlOptions) =>
  orderPnl(record, options) ?? ratePnl(record, trade)

/** The P&L in percent of the money put in. */
export function shareOfInvest(pnl: number | undefined, { totalInvest }: Trade): number | undefined {
  const invested = toNumber(totalInvest)
  return pnl === undefined || invested <= 0 ? undefined : (pnl / invested) * 100
}
