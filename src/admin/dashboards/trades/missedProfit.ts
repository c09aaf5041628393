import { magnitude, money, toNumber } from '@/shared/formats/formatters'
import type { Ranked } from '../widgets/RankList.vue'
import type { Report } from '../widgets/tradeReport'
import { rowsOf } from '@/shared/answers/rows'

interface Part {
  id: string
  label: string
  rows: Ranked[]
}

type Row = Pick<Ranked, 'label' | 'note'> & { value: number }

/** Gives each row a bar, as long as its share of the largest value, and at least 2 percent so that it can be seen. */
function ranked(rows: readonly Row[]): Ranked[] {
  const largest = Math.max(0, ...rows.map(({ value }) => toNumber(value)))
  return rows.map(({ label, note, value }, key) => ({
    key,
    label,
    note,
    value: magnitude.whole(value),
    share: largest > 0 ? Math.max(2, (toNumber(value) / largest) * 100) : 0,
  }))
}

const { wholeAfter } = money

/** Breaks down the trades that never came in profit by bot, contract, market and bar ratio. */
export function missedProfitParts(report: Report): Part[] {
  const { botBreakdown, derivativeBreakdown, marketTypeContribution, barRatioDistribution } = report?.chartData ?? {}
  return [
    {
      id: 'bots',
      label: 'Bots',
      rows: ranked(
        rowsOf(botBreakdown).map(({ bot_id, bot_name, value, avg_max_registered_profit, avg_closed_pnl }) => ({
          label: bot_name || `Bot #${bot_id ?? '—'}`,
          note: `Avg max profit ${wholeAfter(avg_max_registered_profit)} · avg close ${wholeAfter(avg_closed_pnl)}`,
          value,
        })),
      ),
    },
    {
      id: 'derivatives',
      label: 'Derivatives',
      rows: ranked(
        rowsOf(derivativeBreakdown).map(({ derivative_id, derivative_name, value, avg_open_ltp, avg_close_ltp }) => ({
          label: derivative_name || `Derivative #${derivative_id ?? '—'}`,
          note: `Avg open ${wholeAfter(avg_open_ltp)} · avg close ${wholeAfter(avg_close_ltp)}`,
          value,
        })),
      ),
    },
    {
      id: 'markets',
      label: 'Markets',
      rows: ranked(rowsOf(marketTypeContribution).map(({ name, value }) => ({ label: name, value }))),
    },
    {
      id: 'ratio',
      label: 'Bar ratio',
      rows: ranked(
        rowsOf(barRatioDistribution).map(({ name, value }) => ({ label: `${name} of min profit bar`, value })),
      ),
    },
  ]
}
