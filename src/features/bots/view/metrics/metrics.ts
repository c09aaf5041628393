import { formatMoney, formatPercent, money, percentOf, toNumber } from '@/shared/formats/formatters'
import { formatTime, parseServerTime, TIME_FORMS } from '@/shared/formats/times'
import { gradeOf, signTone, type Tone } from '@/shared/formats/tones'
import type { Bot } from '@/types/bot'

interface Part {
  text: string | number
  tone?: Tone
}

/** One figure, with details below it. */
interface Figure {
  label: string
  value: string | number
  tone?: Tone
  parts: readonly Part[]
}

export interface Metric {
  name: string
  figures: readonly Figure[]
  /** The bot's open trades, where they belong to the metric. */
  open?: { label: string; parts: readonly Part[] }
}

/** Makes the same figure for today and for all time. */
const both = (today: Bot, overall: Bot, figure: (bot: Bot) => Omit<Figure, 'label'>): Figure[] => [
  { label: 'TODAY', ...figure(today) },
  { label: 'OVERALL', ...figure(overall) },
]

const winsAndLosses = (wins: unknown, losses: unknown): Part[] => [
  { text: `${toNumber(wins)} won`, tone: 'profit' },
  { text: `${toNumber(losses)} lost`, tone: 'loss' },
]

function winRate({ tradeCount, profitTradeCount }: Bot): Part {
  const trades = toNumber(tradeCount)
  const rate = percentOf(profitTradeCount, trades)
  const tone = gradeOf<Tone>(rate, [
    [50, 'profit'],
    [Number.MIN_VALUE, 'warn'],
    [-Infinity, 'loss'],
  ])
  return { text: formatPercent(rate, { decimals: 1 }), tone }
}

const timePart = (before: string, time: string | null | undefined, tone?: Tone): Part[] => {
  const at = parseServerTime(time)
  return at ? [{ text: `${before} ${formatTime(at, TIME_FORMS.time)}`, tone }] : []
}

function extremeText(amount: unknown, share: unknown, sign: 'always' | 'never'): string {
  const text = formatMoney(toNumber(amount), { decimals: [0, 2], sign })
  if (!toNumber(share)) return text
  const shareText = formatPercent(share, { decimals: 1, sign: sign === 'never' ? 'never' : undefined })
  return `${text} (${shareText})`
}

/** Writes the highest result of a day. It is a loss too if the bot never was above 0. */
const best = (amount: unknown, share: unknown): Pick<Figure, 'value' | 'tone'> => ({
  value: extremeText(amount, share, 'always'),
  tone: signTone(amount),
})

/** Writes the lowest result of a day. It is a gain if the bot never was below 0. */
const worst = (amount: unknown, share: unknown): Pick<Figure, 'value' | 'tone'> =>
  toNumber(amount) > 0 ? best(amount, share) : { value: `-${extremeText(amount, share, 'never')}`, tone: 'loss' }

/** Returns the bot's results and the money that it used, today and since it was created. */
export function metricsOf(today: Bot, overall: Bot): Metric[] {
  const open = toNumber(overall.openTradeCount)
  const wins = toNumber(overall.openProfitTradeCount)
  const losses = toNumber(overall.openLossTradeCount)
  const unbooked: Metric['open'] = {
    label: `Unbooked (${open} open)`,
    parts: [
      { text: `${wins} positive`, tone: 'profit' },
      { text: `${losses} negative`, tone: 'loss' },
    ],
  }
  const openTrades: Metric['open'] = {
    label: `Open ${open}`,
    parts: [
      { text: wins, tone: 'profit' },
      { text: losses, tone: 'loss' },
    ],
  }
  return [
    {
      name: 'Net P&L',
      figures: both(today, overall, ({ netProfitAndLoss: net, netProfitAndLossInPercentage: share }) => ({
        value: money.plain(net),
        tone: signTone(net),
        parts: [{ text: formatPercent(toNumber(share)), tone: signTone(share) }],
      })),
      open: open > 0 ? unbooked : undefined,
    },
    {
      name: 'Invested',
      figures: both(today, overall, ({ totalInvest }) => ({ value: money.plain(totalInvest), parts: [] })),
    },
    {
      name: 'Peak Budget',
      figures: [
        { label: 'TODAY', value: money.plain(today.todayPeakBudget), parts: [] },
        {
          label: 'OVERALL',
          value: money.plain(overall.safeStats?.overallPeakBudget ?? overall.todayPeakBudget),
          parts: [],
        },
      ],
    },
    {
      name: 'Scripts',
      figures: both(today, overall, ({ profitScriptsCount: wins, lossScriptsCount: losses }) => ({
        value: toNumber(wins) + toNumber(losses),
        parts: winsAndLosses(wins, losses),
      })),
    },
    {
      name: 'Trades',
      figures: both(today, overall, (bot) => ({
        value: toNumber(bot.tradeCount),
        parts: [winRate(bot), ...winsAndLosses(bot.profitTradeCount, bot.lossTradeCount)],
      })),
      open: open > 0 ? openTrades : undefined,
    },
    {
      name: 'Max Profit / Loss',
      figures: [
        {
          label: 'TODAY',
          ...best(today.maxProfit, today.maxProfitInPercentage),
          parts: timePart('Max', today.maxProfitAt),
        },
        {
          label: '',
          ...worst(today.minProfit, today.minProfitInPercentage),
          parts: timePart('Min', today.minProfitAt, 'loss'),
        },
      ],
    },
  ]
}
