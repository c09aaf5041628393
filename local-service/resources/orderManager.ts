import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { addOrderManager, CLOUD_PROVIDERS, toCloudInstance } from '../world/orderManagers'
import { staffOnly } from './staffOnly'

/** How long a new server is in the making. */
const MAKING = 15_000

function cloudDeploy({ world, args }: Call) {
  const name = args.text('name') ?? ''
  const [provider, region, size] = [args.text('provider') ?? '', args.text('region') ?? '', args.text('size') ?? '']
  const userId = args.number('user_id') ?? 0
  const accountId = args.number('demate_accounts_model_id')
  const offer = CLOUD_PROVIDERS.find(({ id }) => id === provider)
  const isTaken = world.orderManagers.some((manager) => manager.name === name)
  check({
    name: (!name && 'The name is required.') || (isTaken && 'An order manager with this name exists already.'),
    provider: !offer && 'There is no such provider.',
    region: !offer?.regions?.[region] && 'The provider has no such region.',
    size: !offer?.sizes?.[size] && 'The provider has no such size.',
    demate_accounts_model_id:
      !world.brokerAccountsOf(userId).some(({ id }) => id === accountId) && 'The user has no such account.',
  })
  const wanted = { userId, accountId, name, provider, region, size, runsFrom: world.now() + MAKING }
  return { data: { success: true, instance: toCloudInstance(world, addOrderManager(world, wanted)) } }
}

function cloudStatus({ world, args }: Call) {
  const manager = world.orderManagers.find(({ id }) => id === args.number('cloud_instance_id'))
  if (!manager) throw notFound('Server')
  return { data: { cloud_instance: toCloudInstance(world, manager) } }
}

export const orderManager: Serves<'orderManager'> = staffOnly({
  cloudProviders: { flat: () => ({ data: { providers: CLOUD_PROVIDERS } }) },
  cloudDeploy: { flat: cloudDeploy },
  cloudStatus: { flat: cloudStatus },
})
