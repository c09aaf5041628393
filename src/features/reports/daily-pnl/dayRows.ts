import { formatPercent } from '@/shared/formats/formatters'
import { formatDay } from '@/shared/formats/times'
import { toneOf } from '@/shared/formats/tones'
import type { Column } from '@/ui/columns'
import { shortMoney, signedMoney } from '../widgets/amounts'
import { dayText } from './dailyCards'
import type { DailyPnl } from '../widgets/dailyPnl'

/** Joins each day with the running total at the same place of the other list, and sorts the newest first. */
export const dayRowsOf = ({ days, sums }: DailyPnl) =>
  days
    .map((day, place) => ({
      ...day,
      cumulative_pnl: sums[place]?.cumulative_pnl ?? 0,
      roi: day.investment > 0 ? (day.pnl / day.investment) * 100 : null,
    }))
    .reverse()

type DayRow = ReturnType<typeof dayRowsOf>[number]

export const DAY_COLUMNS: Column<DayRow>[] = [
  {
    name: 'date',
    label: 'Date',
    sortable: true,
    format: (_, { date }) => (date ? formatDay(date, { weekday: 'short' }) : '-'),
    caption: ({ date }) => dayText(date),
  },
  { name: 'pnl', label: 'P&L', num: true, sortable: true, format: signedMoney, tone: toneOf },
  { name: 'cumulative_pnl', label: 'Cumulative', num: true, sortable: true, format: signedMoney, tone: toneOf },
  { name: 'trade_count', label: 'Trades', num: true, align: 'center', sortable: true },
  { name: 'investment', label: 'Invested', num: true, sortable: true, format: shortMoney, tone: () => 'neutral' },
  {
    name: 'roi',
    label: 'ROI',
    num: true,
    format: (value) => formatPercent(value, { decimals: 2, missing: '-' }),
    tone: toneOf,
  },
]
