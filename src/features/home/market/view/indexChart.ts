import { formatMoney, toNumber } from '@/shared/formats/formatters'
import { parseServerTime } from '@/shared/formats/times'
import { signTone } from '@/shared/formats/tones'
import type { ChartTrade } from '@/types/derivative'
import type { MarketTimeLogSeries } from '@/types/market'
import { GREEN, RED } from '@/ui/chart/chartLook'
import type { ChartMarker, ChartSeries, TooltipRow } from '@/ui/series/series'
import { momentOf, pricedPoints } from '../../widgets/market/timeLogs'

const RISE = { line: GREEN, fill: `${GREEN}2e`, text: 'text-positive' }
const FALL = { line: RED, fill: `${RED}2e`, text: 'text-negative' }

const OPTION_COLORS: Partial<Record<string, typeof RISE>> = { CE: RISE, PE: FALL }

export const optionTypeOf = ({ optionType }: ChartTrade) => optionType?.toUpperCase() ?? ''

const secondOfTrade = ({ time }: ChartTrade) =>
  Math.floor(typeof time === 'number' ? time : (parseServerTime(time)?.getTime() ?? NaN) / 1000)

const secondsOf = (series: MarketTimeLogSeries) => pricedPoints(series).map((log) => Math.floor(momentOf(log) / 1000))

/** Finds the trades that were opened within the shown part of the day. */
export function tradesWithin(trades: readonly ChartTrade[], series: MarketTimeLogSeries): ChartTrade[] {
  const seconds = secondsOf(series).filter(Number.isFinite)
  const first = Math.min(...seconds)
  const last = Math.max(...seconds)
  return trades.filter((trade) => secondOfTrade(trade) >= first && secondOfTrade(trade) <= last)
}

/** Draws the index's price, and marks each trade where it was opened. */
export function indexChart(series: MarketTimeLogSeries, trades: readonly ChartTrade[], rises: boolean): ChartSeries[] {
  const { line, fill, text } = rises ? RISE : FALL
  const seconds = secondsOf(series)
  return [
    {
      type: 'Area',
      data: pricedPoints(series).map(({ ltp }, place) => ({
        time: seconds[place] ?? NaN,
        value: toNumber(ltp),
        tooltipRows: [{ label: 'Price', value: formatMoney(toNumber(ltp)), color: text }],
      })),
      options: { lineColor: line, topColor: fill, bottomColor: 'rgba(0, 0, 0, 0.01)', lineWidth: 2 },
      markers: trades.map(markerOf),
    },
  ]
}

function markerOf(trade: ChartTrade): ChartMarker {
  const isBuy = !trade.isSell || trade.type === 'BUY'
  return {
    time: secondOfTrade(trade),
    position: 'aboveBar',
    shape: isBuy ? 'arrowUp' : 'arrowDown',
    size: 3,
    id: `trade-${trade.id}`,
    color: OPTION_COLORS[optionTypeOf(trade)]?.line ?? (isBuy ? '#3b82f6' : '#f59e0b'),
    tooltipRows: rowsOf(trade, isBuy),
  }
}

const LONGEST_NAME = 25
const shortened = (name: string) => (name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME - 3)}...` : name)

function rowsOf(trade: ChartTrade, isBuy: boolean): TooltipRow[] {
  const type = optionTypeOf(trade)
  const color = OPTION_COLORS[type]?.text
  const pnl = toNumber(trade.currentPnl ?? trade.totalPNL)
  return [
    { label: 'Contract', value: shortened(trade.contractName ?? '') },
    { label: 'Side', value: isBuy ? 'BUY' : 'SELL' },
    ...(color ? [{ label: 'Type', value: type, color }] : []),
    { label: 'Qty', value: `${toNumber(trade.units)} (${toNumber(trade.lotSize)} lot)` },
    { label: 'Entry', value: formatMoney(toNumber(trade.price)) },
    { label: 'Invest', value: formatMoney(toNumber(trade.totalInvest)) },
    ...(trade.botName ? [{ label: 'Bot', value: trade.botName }] : []),
    { label: 'Status', value: trade.isTradeClosed ? 'Closed' : 'Open' },
    {
      label: 'P&L',
      value: formatMoney(pnl),
      color: signTone(pnl) === 'profit' ? RISE.text : FALL.text,
    },
  ]
}
