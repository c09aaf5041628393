import type { AllocatableType, TraderManager, TraderManagerAllocation } from '@/types/traderManager'
import type { BotRecord } from './bots'
import { chance } from './random'
import { healthOf, isRunning, lastReport, lastSeen, toCloudInstance, type Server } from './servers'
import type { World } from './world'

const HOUR = 60 * 60_000

interface Allocation {
  id: number
  type: AllocatableType
  entityId: number
  priority: number
}

/** A machine that lets bots trade. */
export interface TraderManagerRecord extends Server {
  priority: number
  allocations: Allocation[]
  /**
   * The token that the service expects from the machine. The one that the machine sends stands in its environment file.
   */
  token: string
  environment: string
}

const TOKEN_LINE = /^AUTH_TOKEN=(.*)$/m

export const sentToken = ({ environment }: TraderManagerRecord) => TOKEN_LINE.exec(environment)?.[1]?.trim() ?? ''

export function sendExpectedToken(manager: TraderManagerRecord): void {
  const line = `AUTH_TOKEN=${manager.token}`
  manager.environment = TOKEN_LINE.test(manager.environment)
    ? manager.environment.replace(TOKEN_LINE, () => line)
    : `${manager.environment.trimEnd()}\n${line}\n`
}

const madeUpToken = (seed: number, id: number) =>
  `made-up-${[1, 2, 3].map((part) => Math.floor(chance(seed, id, part) * 0xffff_ffff).toString(16)).join('')}`

type Wanted = Pick<TraderManagerRecord, 'name' | 'runsFrom'> & Partial<TraderManagerRecord>

export function addTraderManager(world: World, wanted: Wanted): TraderManagerRecord {
  const id = (world.traderManagers.at(-1)?.id ?? 0) + 1
  const token = madeUpToken(world.seed, id)
  const made: TraderManagerRecord = {
    id,
    staticIp: `198.51.100.${(id % 250) + 1}`,
    domain: null,
    deploymentType: 'vps',
    seenAt: null,
    madeAt: wanted.runsFrom,
    rented: { provider: 'vultr', region: 'bom', size: 'vc2-2c-4gb' },
    priority: 0,
    allocations: [],
    token,
    environment: [
      `TRADER_NAME=${wanted.name}`,
      'HUB_URL=https://orvixbot.example',
      `AUTH_TOKEN=${token}`,
      'LOG_LEVEL=info',
      'MAX_BOTS=200',
      '',
    ].join('\n'),
    ...wanted,
  }
  world.traderManagers.push(made)
  return made
}

/**
 * Adds two machines that share the bots, the second with an outdated token, and a silent one that staff run themselves.
 */
export function addTraderManagers(world: World): void {
  const runsFrom = world.now() - 200 * HOUR
  const first = addTraderManager(world, { name: 'tm-mumbai-1', priority: 10, runsFrom })
  const second = addTraderManager(world, {
    name: 'tm-delhi-1',
    priority: 5,
    runsFrom: runsFrom + 90 * HOUR,
    rented: { provider: 'vultr', region: 'del', size: 'vc2-1c-2gb' },
  })
  second.token = madeUpToken(world.seed, 99)
  addTraderManager(world, {
    name: 'tm-office',
    deploymentType: 'manual',
    rented: null,
    runsFrom: Infinity,
    seenAt: world.now() - 2 * HOUR,
    domain: 'trader.orvixbot.example',
  })
  for (const { id } of world.plans.slice(1, 3)) allocate(first, { type: 'plan', entityId: id, priority: 10 })
  const own = world.bots.find(({ status }) => status)
  if (own) allocate(first, { type: 'bot', entityId: own.id, priority: 20 })
  for (const { id } of world.people.slice(-3)) allocate(second, { type: 'user', entityId: id, priority: 5 })
}

/** Assigns a bot, user, plan or broker account to the machine. If it is assigned already, only its priority changes. */
export function allocate({ allocations }: TraderManagerRecord, entry: Omit<Allocation, 'id'>): void {
  const held = allocations.find(({ type, entityId }) => type === entry.type && entityId === entry.entityId)
  if (held) held.priority = entry.priority
  else allocations.push({ id: (allocations.at(-1)?.id ?? 0) + 1, ...entry })
}

/** For each kind of assignment, whether it covers a bot, and the name of what is assigned. */
const KINDS: Record<
  AllocatableType,
  {
    holds: (world: World, bot: BotRecord, id: number) => boolean
    nameOf: (world: World, id: number) => string | undefined
  }
> = {
  bot: {
    holds: (_, bot, id) => bot.id === id,
    nameOf: ({ bots }, id) => bots.find((bot) => bot.id === id)?.name,
  },
  user: { holds: (_, { userId }, id) => userId === id, nameOf: (world, id) => world.person(id)?.name },
  plan: {
    holds: (world, { userId }, id) => world.person(userId)?.plan?.id === id,
    nameOf: ({ plans }, id) => plans.find((plan) => plan.id === id)?.name,
  },
  demate_account: {
    holds: (_, bot, id) => bot.demate_accounts_model_id === id,
    nameOf: ({ brokerAccounts }, id) => brokerAccounts.find((account) => account.id === id)?.name,
  },
}

export const entityName = (world: World, type: AllocatableType, id: number) => KINDS[type].nameOf(world, id)
export const isAllocatable = (type: string): type is AllocatableType => Object.hasOwn(KINDS, type)

/** The machine that lets a bot trade: of those that run and cover the bot, the one with the highest priority. */
export const traderManagerOf = (world: World, bot: BotRecord) =>
  world.traderManagers
    .filter((manager) => isRunning(world, manager))
    .sort((one, other) => other.priority - one.priority)
    .find(({ allocations }) => allocations.some(({ type, entityId }) => KINDS[type].holds(world, bot, entityId)))

const botsOn = (world: World, manager: TraderManagerRecord) =>
  world.bots.filter((bot) => bot.status && traderManagerOf(world, bot) === manager)

export const toAllocations = (world: World, { allocations }: TraderManagerRecord): TraderManagerAllocation[] =>
  allocations.map(({ id, type, entityId, priority }) => ({
    id,
    priority,
    allocatable_type: type,
    allocatable_id: entityId,
    entity_name: entityName(world, type, entityId) ?? 'Removed',
  }))

export function toTraderManager(world: World, manager: TraderManagerRecord): TraderManager {
  const { id, name, domain, priority, deploymentType, staticIp } = manager
  const bots = botsOn(world, manager).length
  const health = healthOf(world, manager, bots)
  return {
    id,
    name,
    domain,
    priority,
    deployment_type: deploymentType,
    static_ip: manager.rented && !health ? null : staticIp,
    last_seen_at: lastSeen(world, manager),
    config: { health: health && { ...health, active_bot_count: bots } },
    cloud_instance: toCloudInstance(world, manager),
    allocations: toAllocations(world, manager),
  }
}

const ROUND = 5_000

/** The machine's log, with a line for each of its last rounds. */
export function logOf(world: World, manager: TraderManagerRecord, count: number): string {
  const end = lastReport(world, manager)
  if (end === null) return ''
  const bots = botsOn(world, manager).length
  const lines = Array.from({ length: count }, (_, place) => {
    const at = Math.floor(end / ROUND - (count - 1 - place)) * ROUND
    const share = chance(world.seed, manager.id, at / ROUND)
    const time = new Date(at).toISOString()
    if (share > 0.985) return `${time} WARN  prices are ${Math.round(share * 900)} ms late`
    return `${time} INFO  looked after ${bots} bots in ${Math.round(20 + share * 60)} ms`
  })
  return `${lines.join('\n')}\n`
}
