import { formatDay } from '@/shared/formats/times'

/** 05 Mar */
const dayLabel = (date: string | number) => formatDay(String(date), { day: '2-digit', month: 'short' })

/** What charts with a value for each day have in common. `download` names the file of their picture. */
export const alongDays = (days: readonly { date: string }[], download: string) => ({
  categories: days.map(({ date }) => date),
  formatX: dayLabel,
  rotate: 45,
  zoom: true,
  download,
})
