import type { OrderManager, OrderManagerConfig } from '@/types/orderManager'
import { BROKER_CATALOGUE, brokerNamed } from './brokerCatalogue'
import { costOf, healthOf, isRunning, lastSeen, toCloudInstance, type Server } from './servers'
import type { World } from './world'

const DAY = 24 * 60 * 60_000

/** A machine that places a user's orders. */
export interface OrderManagerRecord extends Server {
  /** 0 while the machine belongs to nobody. */
  userId: number
  /** The account for which orders are placed; null for any of the user's. */
  accountId: number | null
  brokerId: number | null
  config: OrderManagerConfig
}

type Wanted = Pick<OrderManagerRecord, 'userId' | 'name' | 'runsFrom'> & Partial<OrderManagerRecord>

/** Adds a machine. Its id comes from a series of its own, so that ids of bots and trades don't depend on it. */
export function addOrderManager({ orderManagers }: World, wanted: Wanted): OrderManagerRecord {
  const id = (orderManagers.at(-1)?.id ?? 0) + 1
  const made: OrderManagerRecord = {
    id,
    accountId: null,
    brokerId: null,
    staticIp: `203.0.113.${(id % 250) + 1}`,
    domain: null,
    seenAt: null,
    madeAt: wanted.runsFrom,
    deploymentType: 'vps',
    rented: { provider: 'vultr', region: 'bom', size: 'vc2-1c-1gb' },
    config: { port: 8080, protocol: 'http', path: '/api/v3/order/place', health_path: '/api/health' },
    ...wanted,
  }
  orderManagers.push(made)
  return made
}

/** Adds two machines that staff have set up themselves. One of them no longer reports. */
export function addOwnOrderManagers(world: World): void {
  const own = { userId: 0, rented: null }
  const runsFrom = world.now() - 12 * DAY
  addOrderManager(world, {
    ...own,
    name: 'om-office',
    deploymentType: 'docker',
    runsFrom,
    domain: 'orders.orvixbot.example',
  })
  addOrderManager(world, {
    ...own,
    name: 'om-old-proxy',
    deploymentType: 'bare-metal',
    runsFrom: Infinity,
    seenAt: world.now() - DAY / 8,
  })
}

/**
 * Makes the machines that place a user's orders, one of them in reserve, unless the user has some. They are ready after
 * `takes` milliseconds.
 */
export function allotOrderManager(world: World, userId: number, takes = 0): void {
  if (world.orderManagers.some((manager) => manager.userId === userId)) return
  for (const place of ['main', 'reserve'])
    addOrderManager(world, { userId, name: `om-${place}-${userId}`, runsFrom: world.now() + takes })
}

/** The machines that place a user's orders at present. */
export const runningManagersOf = (world: World, userId: number) =>
  world.orderManagers.filter((manager) => manager.userId === userId && isRunning(world, manager))

/** The addresses from which a user's orders come. */
export const staticIpsOf = (world: World, userId: number) =>
  runningManagersOf(world, userId).map(({ staticIp }) => staticIp)

export function toOrderManager(world: World, manager: OrderManagerRecord): OrderManager {
  const accounts = world.brokerAccountsOf(manager.userId)
  const account = accounts.find(({ id }) => id === manager.accountId) ?? accounts[0]
  const broker = brokerNamed(account?.broker) ?? BROKER_CATALOGUE.find(({ id }) => id === manager.brokerId)
  const owner = account && world.person(account.userId)
  const health = healthOf(world, manager)
  return {
    id: manager.id,
    name: manager.name,
    is_online: isRunning(world, manager),
    static_ip: manager.rented && !health ? null : manager.staticIp,
    domain: manager.domain,
    deployment_type: manager.deploymentType,
    config: { ...manager.config, health },
    demate_provider_model_id: broker?.id ?? null,
    demate_accounts_model_id: account?.id ?? null,
    demate_provider: broker ? { name: broker.name } : null,
    demate_account: account
      ? { name: account.name, user: owner ? { name: owner.name, email: owner.email } : null }
      : null,
    demate_provider_name: broker?.name,
    demate_account_name: account?.name,
    last_seen_at: lastSeen(world, manager),
    cloud_instance: toCloudInstance(world, manager),
    latest_cost: costOf(world, manager),
  }
}
