import { isRecord } from '@/shared/answers/rows'
import type { OrderManagerConfig } from '@/types/orderManager'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import type { Serves } from '../http/serves'
import { BROKER_CATALOGUE } from '../world/brokerCatalogue'
import { addOrderManager, toOrderManager, type OrderManagerRecord } from '../world/orderManagers'
import { between, chance } from '../world/random'
import { CLOUD_PROVIDERS, isRunning, MAKING, toCloudInstance } from '../world/servers'
import type { World } from '../world/world'
import { accountChoices } from './accountChoices'
import { checkRented, drop, found, orderedServer } from './serverOrders'
import { staffOnly } from './staffOnly'

const named = ({ world, args }: Call) =>
  found(world.orderManagers, args.number('id') ?? args.number('order_manager_id'))

/** The owner of the account for which orders are placed. */
function ownerOf(world: World, accountId: number | null): Pick<OrderManagerRecord, 'userId' | 'accountId'> {
  const account = world.brokerAccounts.find(({ id }) => id === accountId)
  check({ demate_accounts_model_id: accountId !== null && !account && 'There is no such account.' })
  return { userId: account?.userId ?? 0, accountId }
}

function settingsIn({ world, args }: Call) {
  const { config } = args.fields
  const name = args.text('name') ?? ''
  const staticIp = args.text('static_ip') ?? ''
  check({ name: !name && 'The name is required.', static_ip: !staticIp && 'The static IP is required.' })
  return {
    name,
    staticIp,
    deploymentType: args.text('deployment_type') ?? 'docker',
    domain: args.text('domain'),
    brokerId: args.number('demate_provider_model_id'),
    config: (isRecord(config) ? config : {}) as OrderManagerConfig,
    ...('demate_accounts_model_id' in args.fields && ownerOf(world, args.number('demate_accounts_model_id'))),
  }
}

function store(call: Call) {
  const { world } = call
  addOrderManager(world, { userId: 0, rented: null, runsFrom: world.now(), ...settingsIn(call) })
  return { success: true }
}

function update(call: Call) {
  const { world, args } = call
  const isAssignment = !args.has('name')
  Object.assign(named(call), isAssignment ? ownerOf(world, args.number('demate_accounts_model_id')) : settingsIn(call))
  return { success: true }
}

function remove(call: Call) {
  const manager = named(call)
  check({ id: manager.rented !== null && 'Terminate its server instead.' })
  drop(call.world.orderManagers, manager)
  return { success: true }
}

function healthCheck(call: Call) {
  const { world } = call
  const manager = named(call)
  if (!isRunning(world, manager))
    return { data: { success: false, latency_ms: null, status_code: 0, error: 'Connection timed out' } }
  const latency_ms = Math.round(between(chance(world.seed, manager.id, world.now()), 9, 60))
  return { data: { success: true, latency_ms, status_code: 200, error: '' } }
}

function cloudDeploy(call: Call) {
  const { world, args } = call
  const userId = args.number('user_id')
  const accountId = args.number('demate_accounts_model_id')
  const isTheirs = userId === null || world.brokerAccountsOf(userId).some(({ id }) => id === accountId)
  const server = orderedServer(call, world.orderManagers, {
    demate_accounts_model_id: !isTheirs && 'The user has no such account.',
  })
  const manager = addOrderManager(world, {
    ...server,
    ...ownerOf(world, accountId),
    brokerId: args.number('demate_provider_model_id'),
    runsFrom: world.now() + MAKING,
  })
  return { data: { success: true, instance: toCloudInstance(world, manager) } }
}

function cloudStatus({ world, args }: Call) {
  const manager = found(world.orderManagers, args.number('cloud_instance_id') ?? args.number('order_manager_id'))
  const { cloud_instance, static_ip, last_seen_at } = toOrderManager(world, manager)
  return { data: { cloud_instance, static_ip, last_seen_at } }
}

function cloudDestroy(call: Call) {
  const manager = named(call)
  checkRented(manager)
  drop(call.world.orderManagers, manager)
  return { success: true }
}

export const orderManager: Serves<'orderManager'> = staffOnly({
  // The newest order manager comes first.
  list: {
    flat: ({ world }) => ({ data: world.orderManagers.map((manager) => toOrderManager(world, manager)).reverse() }),
  },
  store: { flat: store },
  update: { flat: update },
  destroy: { flat: remove },
  healthCheck: { flat: healthCheck },
  providerList: { flat: () => ({ data: BROKER_CATALOGUE.map(({ id, name }) => ({ id, name })) }) },
  demateAccountList: { flat: ({ world }) => ({ data: { data: accountChoices(world) } }) },
  cloudProviders: { flat: () => ({ data: { providers: CLOUD_PROVIDERS } }) },
  cloudDeploy: { flat: cloudDeploy },
  cloudStatus: { flat: cloudStatus },
  cloudDestroy: { flat: cloudDestroy },
})
