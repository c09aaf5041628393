import { formatMoney } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import { isEntered } from '../widgets/settings/checks'
import type { NewBot } from './useBotCreateForm'

interface Row {
  label: string
  value?: string | number | null
  tone?: Tone
  name?: string
}

export const rupees = (amount: number | null) => formatMoney(amount, { decimals: [0, 3], minusPlace: 'after' })

/** Writes a number as it was entered, between signs. */
const entered = (value: number | null, before = '', after = '') => (isEntered(value) ? before + value + after : '—')

function softTarget(form: NewBot, between: string): string {
  const { softTargetProfitPercentage: percentage, softTargetHoldMinutes: minutes } = form
  if (!isEntered(percentage)) return '—'
  return percentage > 0 ? `${percentage}${between}${entered(minutes)} min` : 'Off'
}

export const setupRows = (form: NewBot, markets: readonly { name: string }[], account: Row): Row[] => [
  { label: 'Bot name', value: form.name },
  account,
  { label: 'Markets', value: markets.map(({ name }) => name).join(', ') },
  { label: 'Mode', name: 'mode' },
]

const riskRows = (form: NewBot): Row[] => [
  { label: 'Total capital', value: rupees(form.maxBudgetForBotAction) },
  { label: 'Capital per trade', value: rupees(form.maxBudgetPerScript) },
  { label: 'Book profit at', value: entered(form.minProfitPercentage, '+', '%'), tone: 'profit' },
  { label: 'Stop loss at', value: entered(form.maxHedge, '-', '%'), tone: 'loss' },
]

const target = (sign: string, amount: number | null) => (isEntered(amount) ? sign + rupees(amount) : '—')

const safeMode = (form: NewBot): Row => ({
  label: 'Safe mode',
  value: `${target('+', form.safeModeTargetProfit)} / ${target('-', form.safeModeTargetLoss)}`,
})

/** The rows of the review, before the bot is created. */
export const reviewRows = (form: NewBot): Row[] => [
  ...riskRows(form),
  { label: 'Lots per trade', value: entered(form.allowedLot) },
  { label: 'Open trades at once', value: entered(form.allowedOpenPosition) },
  safeMode(form),
  { label: 'Keep profit trades', value: form.keepProfitTradesOnSafeMode ? 'On' : 'Off' },
  { label: 'Soft target pause', value: softTarget(form, '% of target, hold ') },
]

/** The rows of the short summary beside the form. */
export const summaryRows = (form: NewBot): Row[] => [
  ...riskRows(form),
  { label: 'Lots / open trades', value: `${entered(form.allowedLot)} / ${entered(form.allowedOpenPosition)}` },
  safeMode(form),
  { label: 'Soft target pause', value: softTarget(form, '% / hold ') },
]
