import type { AdminTradeMethods } from '@/types/remote/admin/trades'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { usersWith } from './adminBotLists'
import { staffOnly } from './staffOnly'
import { pageOfTrades, statsOf } from './tradeLists'

const MOST = 2_000

function adminTradesList(call: Call) {
  const { world } = call
  const { found, data, meta } = pageOfTrades(call, [...world.positions.values()], MOST)
  return { data, meta: { ...meta, stats: statsOf(world, found) } }
}

/** The trades of all users. */
export const adminTrades: Serves<'admin', keyof AdminTradeMethods> = staffOnly({
  adminTradesList: { flat: adminTradesList },
  getUsersWithTrades: { flat: (call) => usersWith('trades', call) },
})
