import { formatNumber, formatRupee, toNumber } from '@/shared/formats/formatters'
import { signTone, type Tone } from '@/shared/formats/tones'
import type { Trade } from '@/types/trade'
import type { TradeLogData } from '@/types/tradeLog'
import { logPnl, shareOfInvest } from '../../widgets/logs/logRecord'
import { signedAmount, signedPercent } from '../texts'

interface Row {
  name?: string
  label: string
  value?: string | number
  note?: string | null
  tone?: Tone
}

const isPresent = (value: unknown) => value !== null && value !== undefined
const twoDecimals = (value: unknown) => formatNumber(toNumber(value), { decimals: 2 })

/** Lists what a bot noted about the option, beside what is known of the whole trade. */
export function optionRows(record: TradeLogData, trade: Trade): { title: string; rows: Row[] }[] {
  const pnl = logPnl(record, trade, { emptyIsZero: true })
  const share = shareOfInvest(pnl, trade)
  const rowIf = (isShown: boolean, row: Row) => (isShown ? [row] : [])

  const peak = (label: string, name: 'maxProfit' | 'minProfit') =>
    rowIf(isPresent(trade[name]), {
      label,
      value: signedAmount(trade[name]),
      note: trade[`${name}At`],
      tone: signTone(trade[name]),
    })
  const extreme = (label: string, name: 'maxPrice' | 'minPrice') =>
    rowIf(isPresent(trade[name]), { label, value: formatRupee(trade[name]), note: trade[`${name}At`] })

  return [
    {
      title: 'Pricing',
      rows: [
        { label: 'Current Rate', value: formatRupee(record.currentRate) },
        ...rowIf(isPresent(trade.openLtp), {
          label: 'Open LTP',
          value: formatRupee(trade.openLtp),
          note: trade.openAtTime,
        }),
        { label: 'Cost', value: formatRupee(record.cost) },
        ...rowIf(isPresent(trade.costAtOpenLtp), { label: 'Cost at Open', value: formatRupee(trade.costAtOpenLtp) }),
        {
          label: 'Net Change',
          value: formatNumber(toNumber(record.netChange), { decimals: 2, sign: 'always' }),
          tone: signTone(record.netChange),
        },
        ...rowIf(pnl !== undefined, {
          label: 'P&L',
          value: signedAmount(pnl) + (share === undefined ? '' : ` (${signedPercent(share)})`),
          tone: signTone(pnl),
        }),
        ...extreme('Day High', 'maxPrice'),
        ...extreme('Day Low', 'minPrice'),
      ],
    },
    {
      title: 'Targets',
      rows: [
        { label: 'Min Profit Target', value: formatRupee(record.targetMinProfit) },
        { label: 'Half Min Profit', value: formatRupee(record.targetHalfOfMinProfit) },
        { label: 'Double Profit', value: formatRupee(record.targetDoubleProfit) },
        ...peak('Max P&L', 'maxProfit'),
        ...peak('Min P&L', 'minProfit'),
      ],
    },
    {
      title: 'Fluctuations',
      rows: [
        { label: 'Average', value: formatRupee(record.average) },
        { label: 'High', value: formatRupee(record.highest) },
        { label: 'Low', value: formatRupee(record.lowest) },
        { label: 'Fluctuation', value: `${twoDecimals(record.fluctuationPercentage)}%` },
        { label: 'Market Speed', value: isPresent(record.marketSpeed) ? twoDecimals(record.marketSpeed) : 'N/A' },
      ],
    },
    {
      title: 'Trend',
      rows: [
        { label: 'Up Trend Count', value: record.upTrendCount },
        { label: 'Down Trend Count', value: record.downTrendCount },
        { name: 'trend', label: 'Current Trend', ...trendOf(record) },
        ...rowIf(isPresent(record.upTrendUnit ?? record.downTrendUnit), {
          label: 'Trend Unit',
          value: trendUnitText(record),
        }),
        ...rowIf(isPresent(record.upUnit), { label: 'Up Trend Unit', value: record.upUnit }),
        ...rowIf(isPresent(record.downUnit), { label: 'Down Trend Unit', value: record.downUnit }),
      ],
    },
  ]
}

function trendUnitText({ upTrendUnit, downTrendUnit }: TradeLogData): string {
  if (upTrendUnit) return 'Up'
  return downTrendUnit ? 'Down' : 'Neutral'
}

function trendOf({ upTrend, downTrend }: TradeLogData): Pick<Row, 'value' | 'tone'> {
  if (upTrend) return { value: 'Bullish', tone: 'profit' }
  return downTrend ? { value: 'Bearish', tone: 'loss' } : { value: 'Neutral' }
}
