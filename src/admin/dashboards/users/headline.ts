import { formatRate, magnitude, percentOf, toNumber } from '@/shared/formats/formatters'
import { gradeOf, rateTone, signTone, type Tone } from '@/shared/formats/tones'
import type { TradeSummary } from '@/types/platform'
import type { Metric } from '../widgets/MetricStrip.vue'
import type { PlatformParts } from './usePlatformFigures'
import { rowsOf } from '@/shared/answers/rows'

type Shown = 'today' | 'growth' | 'onboarding' | 'declined'
type Parts = { [Part in Shown]: Pick<PlatformParts[Part], 'data' | 'failed'> }

const COMPLETION: readonly (readonly [number, Tone])[] = [
  [70, 'profit'],
  [40, 'warn'],
  [-Infinity, 'loss'],
]
const WEEK = 7

const shareOf = (part: unknown, whole: unknown) => formatRate(percentOf(part, whole))

export const newThisWeek = (counts?: readonly unknown[]) =>
  rowsOf(counts)
    .slice(-WEEK)
    .reduce<number>((sum, count) => sum + toNumber(count), 0)

/** The headline figures of the user dashboard. A figure whose part hasn't loaded shows a dash. */
export function headlineOf(summary: Partial<TradeSummary>, parts: Parts): Metric[] {
  const today = parts.today.data
  const growth = parts.growth.data
  const onboarding = parts.onboarding.data
  const declined = parts.declined.data
  const { totalUsers, totalPnl, averagePnlPerTrade, winRate } = summary
  const { total, inProfit, inLoss, winRate: todaysRate } = today?.users ?? {}
  const ofAll = (count: unknown) => `${shareOf(count, totalUsers)} of total`

  const metric = (label: string, value: string, line: string, lineTone?: Tone, more: Partial<Metric> = {}): Metric => ({
    label,
    value,
    lines: [[{ text: line, tone: lineTone }]],
    ...more,
  })
  const openText = ({ failed }: Parts[Shown]) => (failed ? 'Not loaded' : '…')
  const partly = (part: Parts[Shown], known: Metric): Metric =>
    part.data ? known : { label: known.label, value: '—', lines: [[openText(part)]] }

  return [
    metric(
      'Total Users',
      magnitude.fine(totalUsers),
      growth ? `+${magnitude.fine(newThisWeek(growth.counts))} this week` : openText(parts.growth),
      growth ? 'profit' : undefined,
      { to: '/admin/users' },
    ),
    metric('Active Users', magnitude.fine(summary.activeUsers), 'Logged in last 7 days', 'profit', {
      to: { path: '/admin/users', query: { activeUser: 'has' } },
    }),
    metric('Active Bot Users', magnitude.fine(summary.activeBotUsers), ofAll(summary.activeBotUsers), 'profit', {
      tone: 'profit',
      to: { path: '/admin/users', query: { activeBots: 'has' } },
    }),
    metric('Inactive Users', magnitude.fine(summary.inactiveUsers), ofAll(summary.inactiveUsers), 'loss', {
      tone: 'loss',
    }),
    metric('Paid Plan', magnitude.fine(summary.paidPlanUsers), ofAll(summary.paidPlanUsers), 'profit', {
      tone: 'profit',
    }),
    partly(
      parts.today,
      metric('Active Today', magnitude.fine(total), `${formatRate(todaysRate)} win rate`, rateTone(todaysRate)),
    ),
    partly(
      parts.today,
      metric(
        'Profit / Loss',
        `${magnitude.fine(inProfit)} / ${magnitude.fine(inLoss)}`,
        `${shareOf(inProfit, total)} profitable`,
        toNumber(inProfit) >= toNumber(inLoss) ? 'profit' : 'loss',
      ),
    ),
    metric(
      'Win Rate',
      formatRate(winRate),
      `${magnitude.fine(summary.profitTrades)}W / ${magnitude.fine(summary.lossTrades)}L`,
      rateTone(winRate),
      { tone: rateTone(winRate) },
    ),
    partly(
      parts.onboarding,
      metric(
        'Onboarding Rate',
        formatRate(onboarding?.completionRate),
        `${magnitude.fine(onboarding?.totalCompleted)} completed`,
        undefined,
        { tone: gradeOf(toNumber(onboarding?.completionRate), COMPLETION) },
      ),
    ),
    metric(
      'Total Trades',
      magnitude.fine(summary.totalTrades),
      `₹${magnitude.fine(totalPnl)} ${toNumber(totalPnl) >= 0 ? 'profit' : 'loss'}`,
      signTone(totalPnl),
      { to: '/admin/trades' },
    ),
    partly(
      parts.declined,
      metric(
        'Declined Signups',
        magnitude.fine(declined?.totalDeclined),
        `${magnitude.fine(declined?.todayDeclined)} today`,
        'loss',
        { tone: 'loss' },
      ),
    ),
    metric(
      'Avg P&L / Trade',
      `₹${magnitude.fine(averagePnlPerTrade)}`,
      `${magnitude.fine(summary.totalBots)} active bots`,
      undefined,
      { tone: signTone(averagePnlPerTrade) },
    ),
  ]
}
