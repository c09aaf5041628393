import { Hono } from 'hono'
import type { AdminLogMethods } from '@/types/remote/admin/logs'
import { callOf, type Call, type Env } from '../http/context'
import type { Serves } from '../http/serves'
import { fetchesOf, toApiLog } from '../world/apiLogs'
import { dayNumber, dayText, parseDay } from '../world/calendar'
import { emailLogs } from '../world/emailLogs'
import { toErrorReport } from '../world/frontendErrors'
import { pageOf, selected } from './lists'
import { forStaff, staffOnly } from './staffOnly'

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

/** Below `/admin`. */
export const adminLogRoutes = new Hono<Env>().use('/frontend-errors', forStaff).get('/frontend-errors', (context) => {
  const { world, args } = callOf(context)
  const found = selected(world.frontendErrors, args, { searched: ({ message, url, stack }) => [message, url, stack] })
  const { data, meta } = pageOf(found, args, 100)
  return context.json({
    data: data.map((report) => toErrorReport(world, report)),
    last_page: meta.last_page,
    total: meta.total,
  })
})
