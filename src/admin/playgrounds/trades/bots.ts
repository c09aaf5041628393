import { formatMoney } from '@/shared/formats/formatters'
import type { PlaygroundBot } from '@/types/playground'

/** Writes rupees with two decimals, and the minus after the rupee sign. */
export const amount = (value: unknown) => formatMoney(value, { minusPlace: 'after' })

export const botLabel = ({ id, name }: PlaygroundBot) => `#${id} — ${name || 'Bot'}`

export const botCaption = ({ availableBudget, maxBudget, botType, traderManagerName }: PlaygroundBot) =>
  `Budget: ${amount(availableBudget)} / ${amount(maxBudget)} | ${botType ?? '—'} | TM: ${traderManagerName || '—'}`
