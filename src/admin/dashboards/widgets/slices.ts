import { formatRate, magnitude, toNumber } from '@/shared/formats/formatters'
import type { ChannelBreakdown } from '@/types/platform'
import type { ChartProps } from '@/ui/chart/chart'
import { rowsOf } from '@/shared/answers/rows'

/** A slice of a donut, as its legend lists it. */
export interface Slice {
  label: string
  count: unknown
  percentage?: unknown
  color: string
}

const CHANNEL_COLORS: Partial<Record<string, string>> = { Email: '#60a5fa', Gmail: '#ef4444', Telegram: '#22c55e' }

/** Gives the channels their colours. Chart and legend both take them from here, so that they can't differ. */
export const channelSlices = ({ channels }: Partial<ChannelBreakdown>, otherColor = '#5a6577'): Slice[] =>
  rowsOf(channels).map((channel) => ({ ...channel, color: CHANNEL_COLORS[channel.label] ?? otherColor }))

export const donut = (slices: readonly Slice[], noun: string, total: unknown): ChartProps => ({
  kind: 'donut',
  legend: false,
  categories: slices.map(({ label }) => label),
  series: slices.length ? [{ name: noun, data: slices.map(({ count }) => toNumber(count)) }] : [],
  palette: slices.map(({ color }) => color),
  middle: { label: 'Total', value: magnitude.fine(total) },
  details: (index) => {
    const { count, percentage } = slices[index] ?? {}
    const share = percentage === undefined ? ` ${noun}` : ` (${formatRate(percentage)})`
    return [{ label: magnitude.fine(count) + share }]
  },
})
