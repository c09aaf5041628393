import { formatDay } from '@/shared/formats/times'

/** Writes a day as 05 Mar. */
const dayLabel = (date: string | number) => formatDay(String(date), { day: '2-digit', month: 'short' })

/** Returns what all charts by day have in common. `download` names the file of the saved picture. */
export const alongDays = (days: readonly { date: string }[], download: string) => ({
  categories: days.map(({ date }) => date),
  formatX: dayLabel,
  rotate: 45,
  zoom: true,
  download,
})
