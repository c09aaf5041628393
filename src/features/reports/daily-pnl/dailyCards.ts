import { formatNumber, formatPercent } from '@/shared/formats/formatters'
import { formatDay } from '@/shared/formats/times'
import { gradeOf, signTone, toneOf, type Tone } from '@/shared/formats/tones'
import { shortMoney, signedMoney } from '../widgets/amounts'
import type { ReportCard } from '../widgets/reportCard'
import type { DailyPnl } from '../widgets/dailyPnl'

type Grade = readonly [word: string, tone: Tone]

const WIN_RATES: readonly (readonly [number, Grade])[] = [
  [60, ['Excellent', 'profit']],
  [50, ['Good', 'warn']],
  [40, ['Average', 'warn']],
  [-Infinity, ['Needs Work', 'loss']],
]

const PROFIT_FACTORS: readonly (readonly [number, Grade])[] = [
  [2, ['Excellent', 'profit']],
  [1.5, ['Good', 'warn']],
  [1, ['Break Even', 'neutral']],
  [-Infinity, ['Losing', 'loss']],
]

const STREAKS: Record<string, Pick<ReportCard, 'tone' | 'icon' | 'edge'> & { word: string }> = {
  profit: { word: 'Winning streak', tone: 'profit', edge: 'profit', icon: 'local_fire_department' },
  loss: { word: 'Losing streak', tone: 'loss', edge: 'loss', icon: 'warning' },
}
const NO_STREAK = { word: 'No streak', tone: 'neutral' } as const

/** Writes a day as 05 Mar 26. */
export const dayText = (date: string) =>
  date ? formatDay(date, { day: '2-digit', month: 'short', year: '2-digit' }) : '-'

const rate = (value: number) => formatPercent(value, { decimals: 1 })

export function figuresOf({ summary }: DailyPnl) {
  const { total_days, total_pnl, win_rate, current_streak, current_streak_type } = summary
  if (total_days <= 0) return []
  return [
    { label: 'Days:', value: total_days },
    { label: 'Total P&L:', value: signedMoney(total_pnl), tone: signTone(total_pnl) },
    { label: 'Win rate:', value: rate(win_rate), tone: win_rate >= 60 ? 'profit' : win_rate < 40 ? 'loss' : undefined },
    { label: 'Streak:', value: current_streak, tone: STREAKS[current_streak_type]?.tone },
  ] satisfies { label: string; value: string | number; tone?: Tone }[]
}

export function cardsOf({ summary }: DailyPnl): ReportCard[] {
  const { total_pnl, total_investment, win_rate, profit_factor, best_day, worst_day } = summary
  const tone = toneOf(total_pnl)
  // Adding 0 makes a plain zero of -0, which would be written with its sign.
  const gain = Number(((total_pnl / Math.max(total_investment, 1)) * 100).toFixed(2)) + 0
  const [winWord, winTone] = gradeOf(win_rate, WIN_RATES) ?? ['', 'neutral']
  const [factorWord, factorTone] = gradeOf(profit_factor, PROFIT_FACTORS) ?? ['', 'neutral']
  const { word, ...streak } = STREAKS[summary.current_streak_type] ?? NO_STREAK
  const average = (label: string, amount: number, text: string) => (amount > 0 ? [{ text: `${label}${text}` }] : [])
  return [
    {
      label: 'Total P&L',
      badge: `${summary.total_days} Days`,
      value: signedMoney(total_pnl),
      tone,
      edge: tone,
      notes: [{ text: `${gain.toFixed(2)}%`, tone }, { text: `• ${shortMoney(summary.avg_daily_pnl)}/day avg` }],
      meter: { value: total_investment > 0 ? gain * 3 : 0, tone },
    },
    {
      label: 'Win Rate',
      badge: `${summary.profitable_days}W / ${summary.loss_days}L`,
      value: rate(win_rate),
      tone: winTone,
      notes: [{ text: winWord, tone: winTone }],
      meter: { value: win_rate, tone: winTone },
    },
    {
      label: 'Profit Factor',
      hint: 'Gross Profit / Gross Loss',
      value: formatNumber(profit_factor, { decimals: 2 }),
      tone: factorTone,
      notes: [{ text: factorWord }],
    },
    { label: 'Current Streak', value: `${summary.current_streak} days`, ...streak, notes: [{ text: word }] },
    {
      label: 'Best Day',
      icon: 'emoji_events',
      value: signedMoney(best_day.pnl),
      tone: 'profit',
      edge: 'profit',
      notes: [
        { text: dayText(best_day.date) },
        ...average('Avg: +', summary.avg_profit_on_win_days, shortMoney(summary.avg_profit_on_win_days)),
      ],
    },
    {
      label: 'Worst Day',
      icon: 'trending_down',
      value: shortMoney(worst_day.pnl),
      tone: 'loss',
      edge: 'loss',
      notes: [
        { text: dayText(worst_day.date) },
        ...average('Avg: ', summary.avg_loss_on_loss_days, shortMoney(-summary.avg_loss_on_loss_days)),
      ],
    },
  ]
}
