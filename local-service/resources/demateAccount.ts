import type { Call } from '../http/context'
import type { Serves } from '../http/serves'

function accountList({ world, user }: Call) {
  const accounts = world.brokerAccounts.filter(({ userId }) => userId === user.id)
  return { data: accounts.map(({ id, name, provider }) => ({ id, name, demate_provider_name: provider })) }
}

function requestOrderManager({ world, user }: Call) {
  const success = world.brokerAccounts.some(({ userId }) => userId === user.id)
  const answer = success ? { success } : { success, message: 'Connect a broker account first.' }
  return { ...answer, data: answer }
}

export const demateAccount: Serves<'demateAccount'> = {
  accountList: { flat: accountList },
  requestOrderManager: { flat: requestOrderManager },
}
