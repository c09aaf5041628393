import { NEW_BOT } from './bots'
import { dayNumber, previousTradingDay, sessionStart, tradingDaysUpTo } from './calendar'
import { isTrader } from './crowd'
import type { Person } from './people'
import { between, chance, pick } from './random'
import { pastTrades } from './tradePlans'
import type { World } from './world'

const MINUTE = 60_000
const DAYS = 20
const MOST_TRADES = 12

/**
 * Gives some of the crowd a bot that trades now and then. Their bots and trades have the lowest ids, which are kept
 * free for them: no other id depends on whether the crowd was made already.
 */
export function addCrowdTrading(world: World, people: readonly Person[]): void {
  const days = tradingDaysUpTo(previousTradingDay(dayNumber(world.time())), DAYS)
  const traders = people.filter(({ id }) => isTrader(world.seed, id))
  const trades = traders.flatMap(({ id: userId, plan, created_at }, place) => {
    const draw = (...what: number[]) => chance(world.seed, userId, 110, ...what)
    const status = draw(0) < 0.8
    const isLive = status && plan?.isLiveAllowed === true
    const bot = { ...NEW_BOT, id: place + 1, userId, name: 'Index Runner', status, isLive }
    world.bots.push(bot)
    const since = days.filter((day) => day > dayNumber(Date.parse(created_at)))
    const count = status && since.length ? Math.floor(draw(1) ** 2 * MOST_TRADES) : 0
    const openings = Array.from({ length: count }, (_, trade) => {
      const minute = Math.floor(between(draw(2, trade), 1, 320))
      return sessionStart(pick(draw(3, trade), since)) + minute * MINUTE
    })
    return pastTrades(world, bot, openings)
  })
  trades.sort((one, other) => one.openedAt - other.openedAt)
  trades.forEach((trade, place) => world.positions.set(place + 1, { ...trade, id: place + 1 }))
}
