import { toneOf } from '@/shared/formats/tones'
import { GREEN, RED } from '@/ui/chart/chartLook'
import type { ChartSeries, TooltipRow } from '@/ui/series/series'
import { shortMoney, signedMoney } from '../widgets/amounts'
import type { DailyPnl } from '../widgets/dailyPnl'

const COLORS = { profit: 'text-positive', loss: 'text-negative' } as Partial<Record<string, string>>

const amountRow = (label: string, value: number): TooltipRow => ({
  label,
  value: signedMoney(value),
  color: COLORS[toneOf(value)],
})

/** Draws the result of each day as a bar. */
export const dailyBars = ({ days }: DailyPnl): ChartSeries[] => [
  {
    type: 'Histogram',
    options: { base: 0 },
    data: days.map(({ date, pnl, trade_count, investment }) => ({
      time: date,
      value: pnl,
      color: pnl < 0 ? RED : GREEN,
      tooltipRows: [
        amountRow('P&L', pnl),
        { label: 'Trades', value: String(trade_count) },
        { label: 'Invested', value: shortMoney(investment) },
      ],
    })),
  },
]

/** Draws the running total, in the colour of its last value. */
export function cumulativeArea({ days, sums }: DailyPnl): ChartSeries[] {
  const total = sums.at(-1)?.cumulative_pnl ?? 0
  const color = total < 0 ? RED : GREEN
  const isFlat = sums.every(({ cumulative_pnl }) => cumulative_pnl === total)
  const fromZero = { minValue: Math.min(0, total), maxValue: Math.max(0, total) }
  const dayAt = new Map(days.map((day) => [day.date, day]))
  return [
    {
      type: 'Area',
      options: {
        lineColor: color,
        topColor: `${color}4d`,
        bottomColor: `${color}05`,
        lineWidth: 2,
        crosshairMarkerBackgroundColor: color,
        lastValueVisible: true,
        priceLineVisible: false,
        // Around a single total, the scale would only span some paise: all its labels would read the same.
        autoscaleInfoProvider: isFlat ? () => ({ priceRange: fromZero }) : null,
      },
      data: sums.map(({ date, cumulative_pnl }) => {
        const day = dayAt.get(date)
        const own = day ? [amountRow('Day P&L', day.pnl), { label: 'Trades', value: String(day.trade_count) }] : []
        return { time: date, value: cumulative_pnl, tooltipRows: [amountRow('Cumulative', cumulative_pnl), ...own] }
      }),
    },
  ]
}
