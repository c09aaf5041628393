import { Hono } from 'hono'
import { dayNumber } from '../world/calendar'
import { brenloDashboard } from '../world/brenloDashboard'
import { capitalGrowth } from '../world/capitalGrowth'
import { dailyPnl } from '../world/dailyPnl'
import { openedIn } from '../world/figures'
import { performanceOverview } from '../world/performanceOverview'
import { periodOf } from '../world/periods'
import type { Position } from '../world/positions'
import type { World } from '../world/world'
import { callOf, type Call, type Env } from '../http/context'
import { notFound } from '../http/refusal'
import { checkStaff } from './staffOnly'

/** Told from the trades that are left of whoever asks, their filters applied; `ever` holds those of other days too. */
type Report = (world: World, positions: Position[], call: Call, ever: Position[]) => unknown

/** By key, for users and for staff alike. */
const common: Record<string, Report> = {
  'daily-pnl': dailyPnl,
  'performance-overview': performanceOverview,
  'capital-growth': capitalGrowth,
}

const isLive = (position: Position) => position.isLive

/** Those that only one side has, or that tell it something else. */
const reports: Record<string, Report> = {
  ...common,
  'brenlo-dashboard': (world, positions, _, ever) =>
    brenloDashboard(world, positions.filter(isLive), ever.filter(isLive)),
}
const staffReports: Record<string, Report> = {
  ...common,
  'brenlo-dashboard': (world, positions, { args }, ever) => {
    const isAsked = (position: Position) => isLive(position) || args.text('isLive') !== '1'
    return brenloDashboard(world, positions.filter(isAsked), ever.filter(isAsked))
  },
}

function answer(all: Record<string, Report>, key: string, call: Call, userId: number | null): Response {
  const report = Object.hasOwn(all, key) ? all[key] : undefined
  if (!report) throw notFound(`Report "${key}"`)
  const { world, args } = call
  const period = periodOf(
    dayNumber(world.time()),
    args.text('dateFor'),
    args.text('tradeDateFrom'),
    args.text('tradeDateTo'),
  )
  const botId = args.number('botId')
  const positions = [...world.positions.values()].filter(
    ({ bot }) => (botId === null || bot.id === botId) && (userId === null || bot.userId === userId),
  )
  return Response.json(report(world, openedIn(positions, period), call, positions))
}

export const reportRoutes = new Hono<Env>()
  .get('/reports', (context) => context.json({ reports: Object.keys(reports).map((key) => ({ key })) }))
  .get('/reports/:key', (context) => {
    const call = callOf(context)
    return answer(reports, context.req.param('key'), call, call.user.id)
  })
  .get('/admin/reports/:key', (context) => {
    const call = callOf(context)
    checkStaff(call)
    return answer(staffReports, context.req.param('key'), call, call.args.number('userId'))
  })
