import { formatRate, magnitude, percentOf, toNumber } from '@/shared/formats/formatters'
import { signTone } from '@/shared/formats/tones'
import type { BotBreakdown } from '@/types/fleet'
import type { TodaysBots, TradeSummary } from '@/types/platform'
import type { Metric } from '../widgets/MetricStrip.vue'
import { gain, loss, signedFine, type Phrase } from '../widgets/phrases'
import type { Figures } from '../widgets/useFigures'
import type { BotTypeGroup } from './ranking'

const { fine } = magnitude
const rupees = (amount: unknown) => `₹${fine(amount)}`
const warn = (text: string): Phrase => ({ text, tone: 'warn' })

const conversions = (fleet: Partial<BotBreakdown>): Phrase[] => [
  gain(`+${fine(fleet.safeModeProfitCount)}`),
  '/',
  loss(`−${fine(fleet.safeModeLossCount)}`),
]

export function headlineOf(summary: Partial<TradeSummary>): Metric[] {
  const fleet = summary.botBreakdown ?? {}
  return [
    {
      label: 'Bots',
      icon: 'smart_toy',
      value: fine(fleet.totalBotsAll),
      lines: [
        [gain(fine(fleet.activeBots)), 'active', '·', loss(fine(fleet.inactiveBots)), 'off'],
        [fine(fleet.rootBots), 'root', '·', fine(fleet.multiMarketBots), 'multi'],
      ],
    },
    {
      label: 'Live / Paper',
      icon: 'bolt',
      value: fine(fleet.liveBots),
      tone: 'warn',
      rest: `/ ${fine(fleet.paperBots)}`,
      lines: [[warn(fine(fleet.safeModeAutoBots)), 'safe mode', '·', ...conversions(fleet)]],
    },
    {
      label: 'Trades',
      icon: 'swap_horiz',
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
        [fine(summary.openTradesCount), 'open', '·', fine(fleet.botsWithOpenTrades), 'bots'],
      ],
    },
    {
      label: 'P&L',
      icon: 'payments',
      ...signedFine(summary.totalPnl),
      lines: [
        [gain(`+${rupees(summary.totalProfit)}`), 'profit'],
        [loss(`−${rupees(summary.totalLoss)}`), 'loss', '·', rupees(summary.averagePnlPerTrade), 'avg'],
      ],
    },
  ]
}

type Today = Pick<Figures<Partial<TodaysBots>>, 'data' | 'failed'>

/** Tiles about today show a dash until today's report has loaded. */
export function healthTiles(summary: Partial<TradeSummary>, today: Today): Metric[] {
  const fleet = summary.botBreakdown ?? {}
  const excluded = toNumber(fleet.safeModeExcludedBots)
  const ofToday = (label: string, known: (today: Partial<TodaysBots>) => Omit<Metric, 'label'>): Metric => ({
    label,
    ...(today.data ? known(today.data) : { value: '—', lines: [[today.failed ? 'Not loaded' : '…']] }),
  })
  return [
    {
      label: 'Total Bots',
      value: fine(fleet.totalBotsAll),
      meter: percentOf(fleet.activeBots, fleet.totalBotsAll),
      lines: [[gain(`${fine(fleet.activeBots)} on`), '·', loss(`${fine(fleet.inactiveBots)} off`)]],
    },
    ofToday('In Profit', ({ inProfit, winRate }) => ({
      value: fine(inProfit),
      tone: 'profit',
      meter: toNumber(winRate),
      lines: [[`${formatRate(winRate)} win rate`]],
    })),
    ofToday('In Loss', ({ inLoss, total, breakeven }) => ({
      value: fine(inLoss),
      tone: 'loss',
      meter: percentOf(inLoss, total),
      lines: [[`${fine(breakeven)} breakeven`]],
    })),
    {
      label: 'Safe Mode',
      value: fine(fleet.safeModeConvertedBotCount),
      tone: 'warn',
      meter: percentOf(fleet.safeModeConvertedBotCount, fleet.totalBotsAll),
      lines: [[...conversions(fleet), ...(excluded > 0 ? ['·', `${fine(excluded)} excluded`] : [])]],
    },
    {
      label: 'With Open Positions',
      value: fine(fleet.botsWithOpenTrades),
      meter: percentOf(fleet.botsWithOpenTrades, fleet.totalBotsAll),
      lines: [[`${fine(summary.openTradesCount)} open trades`]],
    },
    ofToday('No Trade / BE', ({ noTrade, breakeven }) => ({
      value: fine(noTrade),
      meter: percentOf(noTrade, fleet.activeBots),
      lines: [[`${fine(breakeven)} breakeven`]],
    })),
  ]
}

export const activityCells = (summary: Partial<TradeSummary>, { data: today }: Today): Metric[] => [
  { label: 'Today P&L', ...(today ? signedFine(today.totalPnl) : { value: '—' }) },
  {
    label: 'Avg P&L / Trade',
    value: rupees(summary.averagePnlPerTrade),
    tone: signTone(summary.averagePnlPerTrade),
  },
  { label: 'Live Bots', value: fine(summary.botBreakdown?.liveBots), tone: 'warn' },
  { label: 'Paper Bots', value: fine(summary.botBreakdown?.paperBots) },
]

export const typeCards = (groups: readonly BotTypeGroup[]): Metric[] =>
  groups.map(({ name, count, totalPnl }) => {
    const { value, tone } = signedFine(totalPnl)
    return { label: name, value: `${fine(count)} bots`, lines: totalPnl === 0 ? [] : [[{ text: value, tone }]] }
  })
