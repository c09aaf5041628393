import type { AdminLogMethods } from '@/types/remote/admin/logs'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { fetchesOf, toApiLog } from '../world/apiLogs'
import { dayNumber, dayText, parseDay } from '../world/calendar'
import { emailLogs } from '../world/emailLogs'
import { pageOf, selected } from './lists'
import { staffOnly } from './staffOnly'

function adminEmailLogsList({ world, args }: Call) {
  const found = selected(emailLogs(world), args, { filters: { type: ({ type }, value) => type === value } })
  const { data, meta } = pageOf(found, args, 100)
  const { current_page, last_page, total } = meta
  return { data: { items: data, current_page, last_page, total } }
}

function adminApiLogsList({ world, args }: Call) {
  const clock = (at: number) => at % 86_400_000
  const found = selected(fetchesOf(world), args, {
    filters: {
      date: (at, value) => dayNumber(at) === parseDay(value),
      from: (at, value) => dayNumber(at) >= parseDay(value),
      to: (at, value) => dayNumber(at) <= parseDay(value),
    },
    orders: { id: (at) => at, date: (at) => dayNumber(at), time: clock, market_version: (at) => at },
  })
  const { data, meta } = pageOf(found, args, 100)
  return { data: data.map(toApiLog), meta }
}

const adminApiLogsAvailableDates = ({ world }: Call) => ({
  dates: [...new Set(fetchesOf(world).map((at) => dayText(dayNumber(at))))].reverse(),
})

export const adminLogs: Serves<'admin', keyof AdminLogMethods> = staffOnly({
  adminEmailLogsList: { flat: adminEmailLogsList },
  adminApiLogsList: { flat: adminApiLogsList },
  adminApiLogsAvailableDates: { flat: adminApiLogsAvailableDates },
})
