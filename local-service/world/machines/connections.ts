import type { ConnectionsAnswer, ConnectionStats, PeerConnection } from '@/types/machineConnection'
import { isoText } from '../calendar'
import { groupBy } from '../groupBy'
import { CURRENT_MACHINE, SPARE_MACHINE, startedAt, type Machine } from '../operations/machines'
import { isRunning, lastReport } from '../servers'
import type { TraderManagerRecord } from '../traderManagers'
import type { World } from '../world'
import { ALL_MACHINES, dutiesOf, ipOf } from './records'

const MINUTE = 60_000
/** Milliseconds that a restarted machine needs to connect. */
const STARTING = 20_000
const MESSAGES_EVERY = 7_000

interface Peer {
  machine_key: string
  ip_address: string
  type: 'hub' | 'hub_market' | 'market' | 'trader'
  status: 'connected' | 'reconnecting' | 'disconnected'
  since: number
  lastAt: number
  metadata: Record<string, unknown>
}

const isStarting = (world: World, machine: Machine) => world.now() - startedAt(world, machine) < STARTING
const lastMessage = (world: World) => world.now() - (world.now() % MESSAGES_EVERY)

function machinePeer(world: World, machine: Machine): Peer {
  const isOff = machine === SPARE_MACHINE
  return {
    machine_key: machine.key,
    ip_address: ipOf(machine),
    type: dutiesOf(machine).type,
    status: isOff ? 'disconnected' : isStarting(world, machine) ? 'reconnecting' : 'connected',
    since: startedAt(world, machine),
    lastAt: isOff ? world.operations.beganAt - 3_000 * MINUTE : lastMessage(world),
    metadata: { name: machine.name, cores: machine.cores },
  }
}

/**
 * The connection of a trader manager; none before its first report. A restarted machine comes back by itself, a stopped
 * one doesn't.
 */
function traderPeer(world: World, manager: TraderManagerRecord): Peer | [] {
  const { name, staticIp, runsFrom, madeAt, priority } = manager
  const reportedAt = lastReport(world, manager)
  if (reportedAt === null) return []
  const isUp = isRunning(world, manager)
  const lastAt = isUp ? lastMessage(world) : reportedAt
  return {
    machine_key: name,
    ip_address: staticIp,
    type: 'trader',
    metadata: { priority },
    status: isUp ? 'connected' : runsFrom === Infinity ? 'disconnected' : 'reconnecting',
    since: isUp ? runsFrom : Math.min(madeAt, lastAt),
    lastAt,
  }
}

/** Messages a minute, sent and received. */
const TRAFFIC = {
  hub: { sent: 40, received: 30 },
  hub_market: { sent: 90, received: 60 },
  market: { sent: 22, received: 140 },
  trader: { sent: 160, received: 18 },
} as const

function toConnection({ since, lastAt, ...peer }: Peer, place: number): PeerConnection {
  const traffic = TRAFFIC[peer.type]
  const minutes = Math.max(0, (lastAt - since) / MINUTE)
  return {
    id: place + 1,
    ...peer,
    messages_sent: Math.floor(minutes * traffic.sent),
    messages_received: Math.floor(minutes * traffic.received),
    last_message_at: isoText(lastAt),
    last_activity_at: isoText(lastAt),
    connected_at: isoText(since),
  }
}

function statsOf(connections: PeerConnection[]): ConnectionStats {
  const count = (status: string) => connections.filter((connection) => connection.status === status).length
  const byType = (some: PeerConnection[]) =>
    Object.fromEntries(groupBy(some, ({ type = '' }) => type).map(([type, { length }]) => [type, length]))
  return {
    total: connections.length,
    connected: count('connected'),
    disconnected: count('disconnected'),
    reconnecting: count('reconnecting'),
    by_type: byType(connections),
    connected_by_type: byType(connections.filter(({ status }) => status === 'connected')),
  }
}

/** The connections of the service's own machines and of the trader managers. */
export function connectionsOf(world: World): ConnectionsAnswer {
  const peers = [
    ...ALL_MACHINES.map((machine) => machinePeer(world, machine)),
    ...world.traderManagers.flatMap((manager) => traderPeer(world, manager)),
  ]
  const connections = peers.map(toConnection)
  return {
    success: true,
    connections,
    stats: statsOf(connections),
    service_healthy: !isStarting(world, CURRENT_MACHINE),
  }
}
