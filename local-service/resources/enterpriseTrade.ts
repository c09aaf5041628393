import type { Call } from '../http/context'
import { toTradeDetails } from '../world/tradeRecord'
import { findPosition } from './trade'
import { pageOfTrades, statsOf } from './tradeLists'
import type { Serves } from '../http/serves'

function tradeList(call: Call) {
  const own = call.world.positionsOf(call.user.id).filter(({ bot }) => bot.isEnterprise)
  const { found, data, meta } = pageOfTrades(call, own, 100)
  const rows = data.map((trade) => ({ ...trade, machineKey: 'enterprise-1' }))
  return { data: rows, meta: { ...meta, stats: statsOf(call.world, found) } }
}

const tradeView = (call: Call) => ({ data: toTradeDetails(call.world, findPosition(call, 'tradeId')) })

export const enterpriseTrade: Serves<'enterprise-trade'> = {
  tradeList: { flat: tradeList },
  tradeView: { nested: tradeView },
}
