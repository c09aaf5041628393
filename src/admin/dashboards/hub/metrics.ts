import { formatRate, magnitude, money, percentOf, toNumber } from '@/shared/formats/formatters'
import { gradeOf, rateTone, signTone, type Tone } from '@/shared/formats/tones'
import type { BotBreakdown } from '@/types/fleet'
import type { OnboardingStats, TodayReport, TopPerformer, TradeSummary } from '@/types/platform'
import type { ExtremeDays, OpenTradesStatus, TradeActivity } from '@/types/tradeReports'
import type { Metric } from '../widgets/MetricStrip.vue'
import { gain, loss, signedFine } from '../widgets/phrases'
import type { Ranked } from '../widgets/RankList.vue'
import { membersOf } from '@/shared/answers/rows'

const { fine } = magnitude

export function headlineOf(summary: Partial<TradeSummary>): Metric[] {
  const fleet = summary.botBreakdown ?? {}
  return [
    {
      label: 'Users',
      value: fine(summary.totalUsers),
      lines: [
        [gain(fine(summary.activeUsers)), 'active (7d)'],
        [fine(summary.newUsers7d), 'new (7d)'],
      ],
      to: '/admin/users',
    },
    {
      label: 'Bots',
      value: fine(fleet.activeBots),
      lines: [
        [fine(fleet.totalBotsAll), 'total', '·', fine(fleet.inactiveBots), 'off'],
        [gain(fine(fleet.liveBots)), 'live', '·', fine(fleet.paperBots), 'paper'],
      ],
      to: '/admin/bots',
    },
    {
      label: 'Trades',
      value: fine(summary.totalTrades),
      lines: [
        [
          gain(fine(summary.profitTrades)),
          'W',
          '·',
          loss(fine(summary.lossTrades)),
          'L',
          '·',
          fine(summary.breakevenTrades),
          'BE',
        ],
        [fine(summary.openTradesCount), 'open'],
      ],
      to: '/admin/trades',
    },
    {
      label: 'Net P&L',
      ...signedFine(summary.totalPnl),
      lines: [
        [gain(`+₹${fine(summary.totalProfit)}`), 'profit'],
        [loss(`−₹${fine(summary.totalLoss)}`), 'loss', '·', `₹${fine(summary.totalBrokerage)}`, 'brk'],
      ],
      to: '/admin/reports/performance-overview',
    },
  ]
}

export function todayCards({ trades, users, bots }: Partial<TodayReport>): Metric[] {
  const active = (label: string, counts: typeof users): Metric => ({
    label,
    value: fine(counts?.total),
    lines: [
      [gain(`${fine(counts?.inProfit)} in profit`), '·', loss(`${fine(counts?.inLoss)} in loss`)],
      [{ text: `${formatRate(counts?.winRate)} win rate`, tone: rateTone(counts?.winRate) }],
    ],
  })
  return [
    {
      label: 'Trades',
      value: fine(trades?.total),
      lines: [
        [gain(`W ${fine(trades?.profit)}`), '·', loss(`L ${fine(trades?.loss)}`), '·', `${fine(trades?.breakeven)} BE`],
        [{ text: money.signedFine(trades?.totalPnl), tone: signTone(trades?.totalPnl) }],
      ],
    },
    active('Users Active', users),
    active('Bots Active', bots),
  ]
}

export function fleetTiles({ openTradesCount, botBreakdown }: Partial<TradeSummary>): Metric[] {
  const fleet = botBreakdown ?? {}
  const all = toNumber(fleet.totalBotsAll)
  const share = (key: keyof BotBreakdown) => percentOf(fleet[key], all)
  return [
    {
      label: 'Active / Total',
      value: fine(fleet.activeBots),
      tone: 'profit',
      rest: `/ ${fine(all)}`,
      meter: share('activeBots'),
      lines: [[loss(`${fine(fleet.inactiveBots)} off`)]],
    },
    {
      label: 'Live / Paper',
      value: fine(fleet.liveBots),
      tone: 'profit',
      rest: `/ ${fine(fleet.paperBots)}`,
      meter: share('liveBots'),
      lines: [['Live trading bots']],
    },
    {
      label: 'Safe Mode',
      value: fine(fleet.safeModeAutoBots),
      tone: 'warn',
      meter: share('safeModeAutoBots'),
      lines: [[`${fine(fleet.safeModeConvertedBotCount)} converted`]],
    },
    {
      label: 'Open Positions',
      value: fine(fleet.botsWithOpenTrades),
      meter: share('botsWithOpenTrades'),
      lines: [[`${fine(openTradesCount)} open trades`]],
    },
    {
      label: 'Root / Multi',
      value: fine(fleet.rootBots),
      rest: `/ ${fine(fleet.multiMarketBots)}`,
      meter: share('rootBots'),
      lines: [['Root · Multi-market']],
    },
  ]
}

export const marketCards = ({ markets }: Partial<TodayReport>): Metric[] =>
  membersOf(markets).map(({ name, total, profit, loss: lost, winRate, totalPnl }) => ({
    label: name,
    ...signedFine(totalPnl),
    lines: [
      [`${fine(total)} trades`, '·', gain(`W ${fine(profit)}`), '·', loss(`L ${fine(lost)}`)],
      [{ text: formatRate(winRate), tone: rateTone(winRate) }],
    ],
  }))

export const openCells = (open: Partial<OpenTradesStatus>): Metric[] => [
  { label: 'Positions', value: fine(open.openTradesCount) },
  { label: 'Unrealized P&L', ...signedFine(open.totalUnrealizedPnl) },
  { label: 'Invested', value: `₹${fine(open.totalOpenInvest)}` },
  { label: 'Active Bots', value: fine(open.activeBotsCount) },
  { label: 'CE / PE', value: `${fine(open.ceOpenTrades)} / ${fine(open.peOpenTrades)}` },
  { label: 'Avg Hold', value: open.avgHoldTimeFormatted || '0 min' },
]

const COMPLETION: readonly (readonly [number, Tone])[] = [
  [80, 'profit'],
  [50, 'warn'],
  [-Infinity, 'loss'],
]

export const onboardingLine = (onboarding: Partial<OnboardingStats>) => [
  {
    label: 'Onboarding',
    value: `${Math.round(toNumber(onboarding.completionRate))}%`,
    tone: gradeOf(toNumber(onboarding.completionRate), COMPLETION),
  },
  { label: 'Completed', value: fine(onboarding.totalCompleted), tone: 'profit' as const },
  { label: 'Pending', value: fine(onboarding.totalPending), tone: 'warn' as const },
]

export const extremeCells = (days: Partial<ExtremeDays>): Metric[] => [
  {
    label: 'Best Day',
    value: `+₹${fine(days.maxProfitAmount)}`,
    tone: 'profit',
    lines: [[days.maxProfitDateFormatted || 'N/A']],
  },
  {
    label: 'Worst Day',
    value: `−₹${fine(days.maxLossAmount)}`,
    tone: 'loss',
    lines: [[days.maxLossDateFormatted || 'N/A']],
  },
]

const STREAKS: Partial<Record<string, { letter: string; tone: Tone }>> = {
  win: { letter: 'W', tone: 'profit' },
  loss: { letter: 'L', tone: 'loss' },
}

export function activityCells(activity: Partial<TradeActivity>): Metric[] {
  const streak = STREAKS[activity.currentStreakType ?? '']
  return [
    { label: '24h Trades', value: fine(activity.last24HoursTrades) },
    { label: '7d Trades', value: fine(activity.last7DaysTrades) },
    { label: 'Avg Hold', value: activity.avgHoldTimeFormatted || '0 min' },
    {
      label: 'Streak',
      value: `${toNumber(activity.currentStreak)}${streak?.letter ?? '-'}`,
      tone: streak?.tone,
    },
    { label: 'Biggest Win', value: `₹${fine(activity.largestWin)}`, tone: 'profit' },
    { label: 'Biggest Loss', value: `−₹${fine(activity.largestLoss)}`, tone: 'loss' },
  ]
}

export function highlightsOf({ topUser, topBot, topDerivative, topMarket }: Partial<TradeSummary>): Ranked[] {
  const highlights: [string, TopPerformer | null | undefined][] = [
    ['User', topUser],
    ['Bot', topBot],
    ['Deriv', topDerivative],
    ['Market', topMarket],
  ]
  return highlights.flatMap(([kind, top]) =>
    top
      ? { key: kind, mark: kind, label: top.name, note: `${fine(top.totalTrades)} trades`, ...signedFine(top.totalPnl) }
      : [],
  )
}
