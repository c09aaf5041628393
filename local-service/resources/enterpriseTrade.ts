import type { Call } from '../http/context'
import { tradeView } from './trade'
import { pageOfTrades, statsOf } from './tradeLists'

export { tradeView }

export function tradeList(call: Call) {
  const own = call.world.positionsOf(call.user.id).filter(({ bot }) => bot.isEnterprise)
  const { found, data, meta } = pageOfTrades(call, own, 100)
  const rows = data.map((trade) => ({ ...trade, machineKey: 'enterprise-1' }))
  return { data: rows, meta: { ...meta, stats: statsOf(call.world, found) } }
}
