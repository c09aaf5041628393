import { recordsOf } from '@/shared/answers/rows'
import { magnitude, money, toNumber } from '@/shared/formats/formatters'
import { formatDay, TIME_FORMS } from '@/shared/formats/times'
import { signTone } from '@/shared/formats/tones'
import type { ChartProps } from '@/ui/chart/chart'
import { count, type Answer } from './figures'

const shortDay = (date: string) => formatDay(date, TIME_FORMS.shortDay)
const thousands = (value: number) => `${Math.round(value / 1000)}k`
const tradeCount = (value: number) => `${count(value)} trades`

/** Works out what the four charts draw, and the figures beside their titles. */
export function chartsOf(overall: Answer) {
  const { pnlChartsIgnoresDateMode: series, cePeDistribution7d, investedAmount7d } = overall?.chartData ?? {}
  const days = recordsOf(series?.dailyPnl)
  const sums = recordsOf(series?.cumulativePnl)
  const splits = recordsOf(cePeDistribution7d).filter(
    ({ ce_trades, pe_trades }) => toNumber(ce_trades) + toNumber(pe_trades) > 0,
  )
  const invested = recordsOf(investedAmount7d).filter(({ value }) => toNumber(value) > 0)
  const pnl = days.map((day) => toNumber(day.pnl))
  const ce = splits.map(({ ce_trades }) => toNumber(ce_trades))
  const pe = splits.map(({ pe_trades }) => toNumber(pe_trades))

  const alongDays = (dates: { date: string }[]): Omit<ChartProps, 'series'> => ({
    categories: dates.map(({ date }) => shortDay(date)),
    rotate: 45,
    axes: [{ format: magnitude.shortToLakh }],
  })
  return {
    days,
    profitDays: pnl.filter((result) => result > 0).length,
    lossDays: pnl.filter((result) => result < 0).length,
    closingTotal: toNumber(sums.at(-1)?.cumulative_pnl),
    ceTotal: total(ce),
    peTotal: total(pe),
    investedDays: invested.length,
    daily: {
      ...alongDays(days),
      kind: 'bar',
      series: [{ name: 'Daily P&L', data: pnl, color: signTone, format: money.whole }],
    },
    cumulative: {
      ...alongDays(sums),
      kind: 'area',
      series: [
        {
          name: 'Cumulative P&L',
          data: sums.map((day) => toNumber(day.cumulative_pnl)),
          color: 'info',
          format: money.whole,
        },
      ],
    },
    cePe: {
      kind: 'bar',
      categories: splits.map(({ label }) => label),
      legend: 'top',
      axes: [{ whole: true, format: count }],
      series: [
        { name: 'CE', data: ce, color: 'accent', stack: 'trades', format: tradeCount },
        { name: 'PE', data: pe, color: 'warn', stack: 'trades', format: tradeCount },
      ],
    },
    capital: {
      kind: 'bar',
      categories: invested.map(({ label }) => label),
      axes: [{ format: thousands }],
      series: [
        { name: 'Invested', data: invested.map(({ value }) => toNumber(value)), color: 'profit', format: money.whole },
      ],
    },
  } satisfies Record<string, unknown> & Record<'daily' | 'cumulative' | 'cePe' | 'capital', ChartProps>
}

const total = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0)
