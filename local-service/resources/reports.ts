import { Hono } from 'hono'
import { callOf, type Call, type Env } from '../http/context'
import { notFound } from '../http/refusal'
import { dailyPnl } from '../world/dailyPnl'
import { periodOf } from '../world/periods'
import { dayNumber } from '../world/calendar'
import { checkStaff } from './staffOnly'

type Report = (call: Call) => unknown

/** Reports of the signed-in user by key. */
const reports: Record<string, Report> = {
  'daily-pnl': ({ world, user, args }) => {
    const period = periodOf(dayNumber(world.time()), args.text('dateFor'), null, null)
    const botId = args.number('botId')
    const positions = world.positionsOf(user.id).filter(({ bot }) => botId === null || bot.id === botId)
    return dailyPnl(world, positions, period)
  },
}

/** The same for staff, of any user or of all of them. */
const staffReports: Record<string, Report> = {
  'daily-pnl': ({ world, args }) => {
    const period = periodOf(
      dayNumber(world.time()),
      args.text('dateFor'),
      args.text('tradeDateFrom'),
      args.text('tradeDateTo'),
    )
    const [userId, botId] = [args.number('userId'), args.number('botId')]
    const positions = [...world.positions.values()].filter(
      ({ bot }) => (botId === null || bot.id === botId) && (userId === null || bot.userId === userId),
    )
    return dailyPnl(world, positions, period)
  },
}

function reportIn(all: Record<string, Report>, key: string): Report {
  const report = Object.hasOwn(all, key) ? all[key] : undefined
  if (!report) throw notFound(`Report "${key}"`)
  return report
}

export const reportRoutes = new Hono<Env>()
  .get('/reports', (context) => context.json({ reports: Object.keys(reports).map((key) => ({ key })) }))
  .get('/reports/:key', (context) => Response.json(reportIn(reports, context.req.param('key'))(callOf(context))))
  .get('/admin/reports/:key', (context) => {
    const call = callOf(context)
    checkStaff(call)
    return Response.json(reportIn(staffReports, context.req.param('key'))(call))
  })
