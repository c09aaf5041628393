import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import type { World } from '../world/world'

export function accountsOf(world: World, owner: number | null) {
  const accounts = world.brokerAccounts.filter(({ userId }) => userId === owner)
  return accounts.map(({ id, name, provider }) => ({ id, name, demate_provider_name: provider }))
}

const accountList = ({ world, user }: Call) => ({ data: accountsOf(world, user.id) })

function requestOrderManager({ world, user }: Call) {
  const success = world.brokerAccounts.some(({ userId }) => userId === user.id)
  const answer = success ? { success } : { success, message: 'Connect a broker account first.' }
  return { ...answer, data: answer }
}

export const demateAccount: Serves<'demateAccount'> = {
  accountList: { flat: accountList },
  requestOrderManager: { flat: requestOrderManager },
}
