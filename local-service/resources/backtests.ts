import type { BacktestPaths } from '@/types/remote/paths/backtests'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound, Refusal } from '../http/refusal'
import { framesOf, startBacktest, toRun, type Backtest } from '../world/backtests'
import { dayNumber, dayText, parseDay, previousTradingDay, tradingDaysUpTo } from '../world/calendar'

const DAYS_RECORDED = 10

const recordedDays = ({ world }: Call) =>
  tradingDaysUpTo(previousTradingDay(dayNumber(world.time())), DAYS_RECORDED).reverse()

function options(call: Call) {
  const { world, user } = call
  return {
    dates: recordedDays(call).map((day) => ({ market_date: dayText(day), frames: framesOf(world, day) })),
    bots: world.botsOf(user.id).map(({ id, name, status }) => ({ id, name, active: status })),
    replay_enabled: true,
  }
}

function start(call: Call) {
  const { world, user, args } = call
  const day = parseDay(args.text('market_date') ?? '')
  const wanted = args.list('bot_ids')?.map(Number) ?? []
  const bots = world.botsOf(user.id).filter(({ id }) => wanted.includes(id))
  const every = args.number('bot_every') ?? 0
  check({
    market_date: !recordedDays(call).includes(day) && 'This day was not recorded.',
    bot_ids: !bots.length && 'Choose at least one of your bots.',
    bot_every: (every < 1 || every > 2000) && 'The interval is 1 to 2000 frames.',
  })
  startBacktest(world, user.id, { day, bots, every, runsBots: args.flag('run_bots') ?? true })
  return { success: true, message: 'Backtest queued' }
}

function find({ world, user }: Call, id: string): Backtest {
  const found = world.backtests.find((backtest) => String(backtest.id) === id && backtest.userId === user.id)
  if (!found) throw notFound('Backtest')
  return found
}

export const backtestPaths: ServesPaths<keyof BacktestPaths> = {
  'GET /backtests': ({ world, user }) => {
    const own = world.backtests.filter(({ userId }) => userId === user.id)
    return { data: own.map((backtest) => ({ ...toRun(world, backtest), trades: undefined })) }
  },
  'GET /backtests/options': options,
  'POST /backtests': start,
  'GET /backtests/:id': (call) => ({ data: toRun(call.world, find(call, call.at.id)) }),
  'POST /backtests/:id/stop': (call) => {
    const backtest = find(call, call.at.id)
    if (!toRun(call.world, backtest).can_stop)
      throw new Refusal(422, { message: 'This backtest is no longer running.' })
    backtest.stoppedAt = call.world.now()
    return { success: true }
  },
  'DELETE /backtests/:id': (call) => {
    const backtest = find(call, call.at.id)
    if (toRun(call.world, backtest).status < 2) throw new Refusal(422, { message: 'Stop this backtest first.' })
    call.world.backtests.splice(call.world.backtests.indexOf(backtest), 1)
    return { success: true }
  },
}
