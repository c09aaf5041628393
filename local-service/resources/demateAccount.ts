import type { DematAccount, SetupPreview } from '@/types/demateAccount'
import type { Call } from '../http/context'
import { notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { hasSession } from '../world/brokerAccounts'
import { brokerNamed } from '../world/brokerCatalogue'
import { allotOrderManager, staticIpsOf } from '../world/orderManagers'
import type { World } from '../world/world'
import { brokerPageFor } from './broker'

/** A user's broker accounts. The access token itself never travels: the client only learns whether there is one. */
export function accountsOf(world: World, owner: number | null, origin: string): DematAccount[] {
  return world.brokerAccountsOf(owner ?? 0).map((account) => ({
    id: account.id,
    name: account.name,
    demate_provider_key: account.broker,
    demate_provider_name: brokerNamed(account.broker)?.name ?? null,
    demate_provider_id: account.providerId,
    key: account.key,
    accessToken: hasSession(world, account) ? 'held by the service' : '',
    analyticsToken: account.analyticsToken,
    is_mock: account.isMock,
    validateUrl: account.isMock ? null : brokerPageFor(account, origin),
    can_validate: !account.isMock,
  }))
}

const accountList = ({ world, user, origin }: Call) => ({ data: accountsOf(world, user.id, origin) })

function redirectUrlPreview({ world, user, args, origin }: Call): { data: SetupPreview } {
  const accounts = world.brokerAccountsOf(user.id)
  const id = args.number('id')
  const account = id === null ? accounts[0] : accounts.find((account) => account.id === id)
  if (id !== null && !account) throw notFound('Account')
  const broker = brokerNamed(args.text('broker'))
  const hasCallback = broker?.auth_flow === 'oauth2_code' && (account !== undefined || broker.slug !== 'upstox')
  const orderManagerIps = staticIpsOf(world, user.id)
  return {
    data: {
      redirectUrl: hasCallback ? `${origin}/auth/broker/callback/${account?.id ?? `first-${user.id}`}` : null,
      broker: broker?.slug ?? '',
      hasAccount: account !== undefined,
      orderManagerIps,
      hasOrderManager: orderManagerIps.length > 0,
    },
  }
}

function requestOrderManager({ world, user }: Call) {
  const success = Boolean(user.plan?.isLiveAllowed)
  if (success) allotOrderManager(world, user.id)
  const answer = success ? { success } : { success, message: 'Order managers come with a plan for live trading.' }
  return { ...answer, data: answer }
}

export const demateAccount: Serves<'demateAccount'> = {
  accountList: { flat: accountList },
  redirectUrlPreview: { nested: redirectUrlPreview },
  requestOrderManager: { either: requestOrderManager },
}
