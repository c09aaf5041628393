import { formatRate, magnitude, percentOf, toNumber } from '@/shared/formats/formatters'
import { gradeOf, rateTone, signTone, type Tone } from '@/shared/formats/tones'
import type { TradeSummary } from '@/types/platform'
import type { Metric } from '../widgets/MetricStrip.vue'
import { gain, loss, type Phrase } from '../widgets/phrases'
import type { PlatformParts } from './usePlatformFigures'
import { rowsOf } from '@/shared/answers/rows'

type Shown = 'today' | 'growth' | 'onboarding' | 'declined'
type Parts = { [Part in Shown]: Pick<PlatformParts[Part], 'data' | 'failed'> }

interface Figure extends Omit<Metric, 'lines'> {
  /** The smaller line below the value. */
  line: Phrase
}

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
  const openText = ({ failed }: Parts[Shown]) => (failed ? 'Not loaded' : '…')
  const onceLoaded = (part: Parts[Shown], figure: Figure): Figure =>
    part.data ? figure : { label: figure.label, value: '—', line: openText(part) }

  const figures: Figure[] = [
    {
      label: 'Total Users',
      value: magnitude.fine(totalUsers),
      line: growth
        ? gain(`+${magnitude.fine(newThisWeek(growth.counts))} this week`)
        : { text: openText(parts.growth) },
      to: '/admin/users',
    },
    {
      label: 'Active Users',
      value: magnitude.fine(summary.activeUsers),
      line: gain('Logged in last 7 days'),
      to: { path: '/admin/users', query: { activeUser: 'has' } },
    },
    {
      label: 'Active Bot Users',
      value: magnitude.fine(summary.activeBotUsers),
      tone: 'profit',
      line: gain(ofAll(summary.activeBotUsers)),
      to: { path: '/admin/users', query: { activeBots: 'has' } },
    },
    {
      label: 'Inactive Users',
      value: magnitude.fine(summary.inactiveUsers),
      tone: 'loss',
      line: loss(ofAll(summary.inactiveUsers)),
    },
    {
      label: 'Paid Plan',
      value: magnitude.fine(summary.paidPlanUsers),
      tone: 'profit',
      line: gain(ofAll(summary.paidPlanUsers)),
    },
    onceLoaded(parts.today, {
      label: 'Active Today',
      value: magnitude.fine(total),
      line: { text: `${formatRate(todaysRate)} win rate`, tone: rateTone(todaysRate) },
    }),
    onceLoaded(parts.today, {
      label: 'Profit / Loss',
      value: `${magnitude.fine(inProfit)} / ${magnitude.fine(inLoss)}`,
      line: {
        text: `${shareOf(inProfit, total)} profitable`,
        tone: toNumber(inProfit) >= toNumber(inLoss) ? 'profit' : 'loss',
      },
    }),
    {
      label: 'Win Rate',
      value: formatRate(winRate),
      tone: rateTone(winRate),
      line: {
        text: `${magnitude.fine(summary.profitTrades)}W / ${magnitude.fine(summary.lossTrades)}L`,
        tone: rateTone(winRate),
      },
    },
    onceLoaded(parts.onboarding, {
      label: 'Onboarding Rate',
      value: formatRate(onboarding?.completionRate),
      tone: gradeOf(toNumber(onboarding?.completionRate), COMPLETION),
      line: { text: `${magnitude.fine(onboarding?.totalCompleted)} completed` },
    }),
    {
      label: 'Total Trades',
      value: magnitude.fine(summary.totalTrades),
      line: {
        text: `₹${magnitude.fine(totalPnl)} ${toNumber(totalPnl) >= 0 ? 'profit' : 'loss'}`,
        tone: signTone(totalPnl),
      },
      to: '/admin/trades',
    },
    onceLoaded(parts.declined, {
      label: 'Declined Signups',
      value: magnitude.fine(declined?.totalDeclined),
      tone: 'loss',
      line: loss(`${magnitude.fine(declined?.todayDeclined)} today`),
    }),
    {
      label: 'Avg P&L / Trade',
      value: `₹${magnitude.fine(averagePnlPerTrade)}`,
      tone: signTone(averagePnlPerTrade),
      line: { text: `${magnitude.fine(summary.totalBots)} active bots` },
    },
  ]
  return figures.map(({ line, ...metric }) => ({ ...metric, lines: [[line]] }))
}
