import { money } from '@/shared/formatters'

/** What is paid for, and how much: "Pro · 1 Month — ₹2,499.00". */
export const orderLine = (plan: string, term: string | null | undefined, rupees: number) =>
  `${plan}${term ? ` · ${term}` : ''} — ${money.wallet(rupees)}`
