import { formatRupee } from '@/shared/formats/formatters'

/** Writes what is paid for, and how much if that is known: "Pro · 1 Month — ₹2,499.00". */
export const orderLine = (plan: string, term: string | null | undefined, rupees?: number | string) =>
  `${plan}${term ? ` · ${term}` : ''}${rupees === undefined ? '' : ` — ${formatRupee(rupees)}`}`
