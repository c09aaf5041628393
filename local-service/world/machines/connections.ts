import type { ConnectionsAnswer, ConnectionStats, PeerConnection } from '@/types/machineConnection'
import { isoText } from '../calendar'
import { CURRENT_MACHINE, SPARE_MACHINE, startedAt, type Machine } from '../operations/machines'
import type { World } from '../world'
import { ALL_MACHINES, dutiesOf, ipOf } from './records'

const MINUTE = 60_000
/** A machine that has been started anew needs so long to connect. */
const STARTING = 20_000
/** Messages a minute. */
const TRAFFIC = { hub_market: [90, 60], market: [22, 140], trader: [160, 18] } as const

function connectionOf(world: World, machine: Machine): PeerConnection {
  const { type } = dutiesOf(machine)
  const since = startedAt(world, machine)
  const isOff = machine === SPARE_MACHINE
  const isStarting = world.now() - since < STARTING
  const lastAt = isOff ? world.operations.beganAt - 3_000 * MINUTE : world.now() - (world.now() % 7_000)
  const [sent, received] = TRAFFIC[type].map((each) => Math.floor(((lastAt - since) / MINUTE) * each))
  return {
    ...{ id: ALL_MACHINES.indexOf(machine) + 1, machine_key: machine.key, type, ip_address: ipOf(machine) },
    status: isOff ? 'disconnected' : isStarting ? 'reconnecting' : 'connected',
    ...{ messages_sent: sent, messages_received: received },
    ...{ last_message_at: isoText(lastAt), last_activity_at: isoText(lastAt), connected_at: isoText(since) },
    metadata: { name: machine.name, cores: machine.cores },
  }
}

function statsOf(connections: PeerConnection[]): ConnectionStats {
  const count = (status: string) => connections.filter((connection) => connection.status === status).length
  const byType = (some: PeerConnection[]) =>
    some.reduce<Record<string, number>>((counts, { type = '' }) => ({ ...counts, [type]: (counts[type] ?? 0) + 1 }), {})
  return {
    total: connections.length,
    ...{
      connected: count('connected'),
      disconnected: count('disconnected'),
      reconnecting: count('reconnecting'),
    },
    by_type: byType(connections),
    connected_by_type: byType(connections.filter(({ status }) => status === 'connected')),
  }
}

export function connectionsOf(world: World): ConnectionsAnswer {
  const connections = ALL_MACHINES.map((machine) => connectionOf(world, machine))
  return {
    ...{ success: true, connections, stats: statsOf(connections) },
    service_healthy: world.now() - startedAt(world, CURRENT_MACHINE) >= STARTING,
  }
}
