import type { RouteLocationRaw } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import { formatPercent, formatRupee } from '@/shared/formats/formatters'
import { gradeOf, toneOf, type Tone } from '@/shared/formats/tones'
import { like, rowsLike, type ReportAnswer } from '../widgets/reportAnswer'
import type { ReportCard } from '../widgets/reportCard'

const SUMMARY = {
  totalPnl: 0,
  netProfitAndLossInPercentage: 0,
  totalTrades: 0,
  profitableTrades: 0,
  lossTrades: 0,
  winRate: 0,
  totalInvest: 0,
}
const DAY = {
  date: '',
  dayName: '',
  displayDateShort: '',
  totalPnl: 0,
  totalTrades: 0,
  profitableTrades: 0,
  lossTrades: 0,
}
const PERFORMER = { id: '', key: '', date: '', name: '', displayDateShort: '', totalPnl: 0, totalTrades: 0 }
const TRADE = {
  id: '',
  script: '',
  botName: '',
  name: '',
  openLtp: 0,
  closeLtp: 0,
  totalInvest: 0,
  createdAtShort: '',
  totalPnl: 0,
}

type Performer = typeof PERFORMER

interface PerformerKind {
  name: string
  label: string
  icon: string
  note: (performer: Performer) => string
  to: (performer: Performer) => RouteLocationRaw | undefined
}

const PERFORMERS: readonly PerformerKind[] = [
  {
    name: 'day',
    label: 'Best Day',
    icon: 'event_available',
    note: ({ displayDateShort, totalTrades }) => `${displayDateShort} (${totalTrades} trades)`,
    to: ({ date }) => (date ? { path: '/reports/calendar-stats', query: { date } } : undefined),
  },
  {
    name: 'market',
    label: 'Best Market',
    icon: 'show_chart',
    note: ({ name }) => name,
    to: ({ key }) => (key ? `/market/${encodeURIComponent(key)}` : undefined),
  },
  {
    name: 'bot',
    label: 'Best Bot',
    icon: 'smart_toy',
    note: ({ name }) => name,
    to: ({ id }) => (id ? `/bots/${encodeURIComponent(id)}` : undefined),
  },
  {
    name: 'trade',
    label: 'Best Trade',
    icon: 'emoji_events',
    note: ({ name }) => name,
    to: ({ id }) => (id ? `/trades/${encodeURIComponent(id)}` : undefined),
  },
]

function readMode(given: unknown) {
  const { summary, dailyPnlReport, topPerformers, lastWeekdayTrades } = isRecord(given) ? given : {}
  const top = isRecord(topPerformers) ? topPerformers : {}
  return {
    summary: like(SUMMARY, summary),
    days: rowsLike(DAY, dailyPnlReport),
    performers: PERFORMERS.flatMap(({ name, label, icon, note, to }) => {
      if (!isRecord(top[name])) return []
      const performer = like(PERFORMER, top[name])
      return [{ label, icon, amount: performer.totalPnl, note: note(performer), to: to(performer) }]
    }),
    trades: rowsLike(TRADE, lastWeekdayTrades),
  }
}

export type UserStatisticsModeData = ReturnType<typeof readMode>

/** Reads the present month's results of paper and of live trading, each only where the service has them. */
export function readUserStatistics(answer: ReportAnswer) {
  const { month, year } = like({ month: '', year: '' }, answer.pnlPeriod)
  const isLiveShown = answer.includesLiveTrades === true && answer.hasPaidPlan === true
  const modes: { label: string; tone: Tone; data: UserStatisticsModeData }[] = []
  if (answer.includesPaperTrades === true)
    modes.push({ label: 'Paper Trading', tone: 'warn', data: readMode(answer.paper) })
  if (isLiveShown) modes.push({ label: 'Live Trading', tone: 'profit', data: readMode(answer.live) })
  return {
    modes,
    period: month && year ? `${month} ${year}` : '',
    lastUpdated: String(answer.lastUpdated ?? ''),
    /** The figures as they came, which `UserStatisticsReport` hands on to the screen around it. */
    told: { live: answer.live, paper: answer.paper, hasPaidPlan: answer.hasPaidPlan },
  }
}

export type UserStatisticsPayload = ReturnType<typeof readUserStatistics>

export const winRateTone = (rate: number) =>
  gradeOf<Tone>(rate, [
    [60, 'profit'],
    [40, 'neutral'],
    [-Infinity, 'loss'],
  ])

export function cardsOf({ summary }: UserStatisticsModeData): ReportCard[] {
  const { totalPnl, netProfitAndLossInPercentage, totalTrades, profitableTrades, lossTrades } = summary
  const tone = toneOf(totalPnl)
  return [
    {
      label: 'Net P&L',
      value: formatRupee(totalPnl),
      icon: totalPnl >= 0 ? 'trending_up' : 'trending_down',
      tone,
      edge: tone,
      notes: [{ text: formatPercent(netProfitAndLossInPercentage), tone }],
    },
    {
      label: 'Total Trades',
      value: totalTrades,
      notes: [
        { text: `${profitableTrades}W`, tone: 'profit' },
        { text: `${lossTrades}L`, tone: 'loss' },
      ],
    },
    {
      label: 'Win Rate',
      value: formatPercent(summary.winRate, { decimals: 1 }),
      tone: winRateTone(summary.winRate),
    },
    {
      label: 'Total Invested',
      value: formatRupee(summary.totalInvest),
      notes: [{ text: 'Capital deployed' }],
    },
  ]
}
