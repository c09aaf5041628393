import type { Call } from '../http/context'
import { pageOfTrades, statsOf } from './tradeLists'

export function adminTradesList(call: Call) {
  const { found, data, meta } = pageOfTrades(call, [...call.world.positions.values()], 100)
  return { data, meta: { ...meta, stats: statsOf(call.world, found) } }
}
