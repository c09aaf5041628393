import type { PlaygroundOrderResult } from '@/types/playground'
import { hasSession, type BrokerAccount } from './brokerAccounts'
import type { Instrument } from './derivatives'
import { runningManagersOf } from './orderManagers'
import { instrumentWith } from './playgrounds'
import { between, chance } from './random'
import type { World } from './world'

export interface TestOrder {
  account: BrokerAccount
  script: string | null
  type: string | null
  price: number
  /** The whole request, as it came. */
  request: Record<string, unknown>
}

/** The duration of a call to the broker, in milliseconds. */
export const tookAt = (world: World, call: number) =>
  Math.round(between(chance(world.seed, world.now(), call), 40, 260))

/** The broker's reason to refuse an order; undefined accepts it. */
function problemWith(world: World, { account, type, price }: TestOrder, instrument?: Instrument) {
  if (!hasSession(world, account)) return ['SessionExpired', 'The session at the broker has ended.'] as const
  if (!instrument) return ['UnknownInstrument', 'This instrument is unknown.'] as const
  if (!instrument.contract) return ['NotTradable', 'An index itself can’t be traded.'] as const
  if (type === 'LIMIT' && price <= 0) return ['InvalidPrice', 'A limit order needs a price.'] as const
  return undefined
}

/** Sends an order to the broker that never becomes a trade. Accepted or refused, it stands in the history. */
export function tryOrder(world: World, order: TestOrder): PlaygroundOrderResult {
  const { attempts } = world.playgrounds
  const id = (attempts[0]?.id ?? 0) + 1
  const instrument = instrumentWith(world, order.script)
  const [manager] = runningManagersOf(world, order.account.userId)
  const [error_class, error] = problemWith(world, order, instrument) ?? []
  const order_id = error ? null : `${world.now()}${id}`
  const data = error ? null : { order_id, status: 'complete', tag: 'playground' }
  const execution_time_ms = tookAt(world, id)
  const routed_via = manager ? 'proxy' : 'direct'
  attempts.unshift({
    id,
    success: !error,
    order_id,
    routed_via,
    execution_time_ms,
    derivative_name: instrument?.name ?? null,
    derivative_script: order.script,
    request_payload: order.request,
    response_data: data,
    error_message: error ?? null,
    created_at: new Date(world.now()).toISOString(),
  })
  const route = { routed_via, order_manager_name: manager?.name ?? null, execution_time_ms } as const
  return error ? { success: false, error, error_class, ...route } : { success: true, data, order_id, ...route }
}
