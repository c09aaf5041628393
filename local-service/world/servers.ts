import type { CloudInstance, CloudProvider, ProviderCost, ServerHealth } from '@/types/cloudServer'
import { dayNumber, dayText, startOfDay } from './calendar'
import { between, chance, money } from './random'
import type { World } from './world'

/** Milliseconds until a new server is ready. */
export const MAKING = 15_000
const REPORTS_EVERY = 15_000
const MINUTE = 60_000
const DAY = 1_440 * MINUTE

export const CLOUD_PROVIDERS: CloudProvider[] = [
  {
    id: 'vultr',
    name: 'Vultr',
    regions: { bom: 'Mumbai, IN', del: 'Delhi NCR, IN', blr: 'Bangalore, IN' },
    sizes: {
      'vc2-1c-1gb': '1 vCPU, 1 GB RAM ($5/mo)',
      'vc2-1c-2gb': '1 vCPU, 2 GB RAM ($10/mo)',
      'vc2-2c-4gb': '2 vCPU, 4 GB RAM ($20/mo)',
    },
    defaults: { region: 'bom', plan: 'vc2-1c-1gb' },
  },
]

/** Sizes on offer, by the providers' codes. */
const SIZES: Partial<Record<string, { memoryMb: number; dollars: number }>> = {
  'vc2-1c-1gb': { memoryMb: 1024, dollars: 5 },
  'vc2-1c-2gb': { memoryMb: 2048, dollars: 10 },
  'vc2-2c-4gb': { memoryMb: 4096, dollars: 20 },
}

/** A machine that runs a program of the service. */
export interface Server {
  id: number
  name: string
  staticIp: string
  domain: string | null
  deploymentType: string
  /** Null for a machine that staff run themselves. */
  rented: { provider: string; region: string; size: string } | null
  /** The time at which the server was ready, as epoch milliseconds. */
  madeAt: number
  /** From this time on the program reports; Infinity while it is stopped. */
  runsFrom: number
  /** The time of the last report before `runsFrom`, if there was one. */
  seenAt: number | null
}

export const isRunning = (world: World, { runsFrom }: Server) => runsFrom <= world.now()

export function lastReport(world: World, server: Server): number | null {
  if (!isRunning(world, server)) return server.seenAt
  return world.now() - ((world.now() - server.runsFrom) % REPORTS_EVERY)
}

/** Makes the program silent for some time; without a time, until somebody starts it. */
export function silence(world: World, server: Server, milliseconds = Infinity): void {
  server.seenAt = lastReport(world, server)
  server.runsFrom = world.now() + milliseconds
}

const timeOf = (time: number | null) => (time === null ? null : new Date(time).toISOString())

export const lastSeen = (world: World, server: Server) => timeOf(lastReport(world, server))

function statusOf(world: World, { runsFrom, madeAt }: Server): string {
  if (madeAt > world.now()) return 'provisioning'
  return runsFrom === Infinity ? 'stopped' : 'running'
}

export function toCloudInstance(world: World, server: Server): CloudInstance | null {
  const { id, name, rented, staticIp, madeAt } = server
  if (!rented) return null
  const status = statusOf(world, server)
  const isMade = status !== 'provisioning'
  return {
    id,
    name,
    ...rented,
    status,
    ip_address: isMade ? staticIp : null,
    provisioned_at: isMade ? timeOf(madeAt) : null,
  }
}

/** The load of a server, which grows with its work. */
export function healthOf(world: World, server: Server, work = 0): ServerHealth | null {
  const at = lastReport(world, server)
  if (at === null) return null
  const memory = SIZES[server.rented?.size ?? '']?.memoryMb ?? 8192
  const begun = [server.runsFrom, server.madeAt, at - DAY].find((time) => time <= at) ?? at
  const draw = (what: number) => chance(world.seed, server.id, Math.floor(at / MINUTE), what)
  const load = between(draw(1), 0.02, 0.3) + work * 0.006
  const tenth = (value: number) => Math.round(value * 10) / 10
  return {
    cpu_percent: tenth(Math.min(98, load * 60 + between(draw(2), 0, 8))),
    memory_used_mb: Math.round(memory * Math.min(0.95, between(draw(3), 0.25, 0.4) + work * 0.004)),
    memory_total_mb: memory,
    load_1m: tenth(load),
    load_5m: tenth(load * 0.9),
    load_15m: tenth(load * 0.8),
    uptime_seconds: Math.floor((at - begun) / 1000),
    goroutines: 14 + work * 6 + Math.floor(between(draw(4), 0, 9)),
    reported_at: timeOf(at),
  }
}

/** What the provider bills for a server: by the day, with some traffic beyond what is included. */
export function costOf(world: World, { id, rented, madeAt }: Server): ProviderCost | null {
  const monthly = SIZES[rented?.size ?? '']?.dollars
  const today = dayNumber(world.now())
  if (!monthly || madeAt > startOfDay(today)) return null
  const month = Number(dayText(today).slice(5, 7))
  const day = Number(dayText(today).slice(8))
  const thisMonth = today - day + 1
  /** The costs of a range of days, both ends included, without days before there was a server. */
  const billed = (from: number, to: number) => (monthly / 30) * Math.max(0, to - Math.max(from, dayNumber(madeAt)) + 1)
  const expected = billed(thisMonth, today)
  const actual = expected * (1 + Math.max(0, between(chance(world.seed, id, month), -0.3, 0.3)))
  const diff = money(actual - expected)
  return {
    expected_monthly_cost: monthly.toFixed(2),
    actual_mtd_cost: actual.toFixed(2),
    actual_prev_month_cost: billed(thisMonth - 30, thisMonth - 1).toFixed(2),
    actual_ytd_cost: (billed(thisMonth - 30 * (month - 1), thisMonth - 1) + actual).toFixed(2),
    cost_diff_mtd: diff.toFixed(2),
    cost_diff_mtd_pct: money((diff / expected) * 100),
    last_fetched_at: timeOf(startOfDay(today)),
  }
}
