import type { CloudInstance, CloudProvider, OrderManager } from '@/types/orderManager'
import { brokerNamed } from './brokerCatalogue'
import type { World } from './world'

/** A machine that places a user's orders, on a rented server. */
export interface OrderManagerRecord {
  id: number
  userId: number
  /** None: whichever the user has. */
  accountId: number | null
  name: string
  staticIp: string
  provider: string
  region: string
  size: string
  /** From when on it runs, as epoch ms. */
  runsFrom: number
}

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

type Wanted = Pick<OrderManagerRecord, 'userId' | 'name' | 'runsFrom'> & Partial<OrderManagerRecord>

/** Its ids are its own, so that those of bots and trades don't depend on it. */
export function addOrderManager({ orderManagers }: World, wanted: Wanted): OrderManagerRecord {
  const id = (orderManagers.at(-1)?.id ?? 0) + 1
  const made = {
    ...{ id, accountId: null, staticIp: `203.0.113.${(id % 250) + 1}` },
    ...{ provider: 'vultr', region: 'bom', size: 'vc2-1c-1gb' },
    ...wanted,
  }
  orderManagers.push(made)
  return made
}

/** Begins to make the machines that place a user's orders, one in reserve, unless there are some. */
export function allotOrderManager(world: World, userId: number, takes = 0): void {
  if (world.orderManagers.some((manager) => manager.userId === userId)) return
  for (const place of ['main', 'reserve'])
    addOrderManager(world, { userId, name: `om-${place}-${userId}`, runsFrom: world.now() + takes })
}

const isRunning = (world: World, { runsFrom }: OrderManagerRecord) => runsFrom <= world.now()

/** Those that place a user's orders now. */
export const runningManagersOf = (world: World, userId: number) =>
  world.orderManagers.filter((manager) => manager.userId === userId && isRunning(world, manager))

/** Where a user's orders come from. */
export const staticIpsOf = (world: World, userId: number) =>
  runningManagersOf(world, userId).map(({ staticIp }) => staticIp)

export function toCloudInstance(world: World, manager: OrderManagerRecord): CloudInstance {
  const { id, name, provider, region, size, staticIp, runsFrom } = manager
  const runs = isRunning(world, manager)
  return {
    ...{ id, name, provider, region, size },
    status: runs ? 'running' : 'provisioning',
    ip_address: runs ? staticIp : null,
    provisioned_at: runs ? new Date(runsFrom).toISOString() : null,
  }
}

export function toOrderManager(world: World, manager: OrderManagerRecord): OrderManager {
  const accounts = world.brokerAccountsOf(manager.userId)
  const account = accounts.find(({ id }) => id === manager.accountId) ?? accounts[0]
  const runs = isRunning(world, manager)
  return {
    id: manager.id,
    name: manager.name,
    is_online: runs,
    cloud_instance: toCloudInstance(world, manager),
    static_ip: runs ? manager.staticIp : null,
    demate_provider_name: brokerNamed(account?.broker)?.name,
    demate_account_name: account?.name,
    last_seen_at: runs ? new Date(world.now()).toISOString() : null,
  }
}
