import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { staticIpsOf } from '../world/brokerAccounts'
import { tokenOf } from './broker'

const hasAccount = ({ world, user }: Call) => world.brokerAccountsOf(user.id).length > 0

function checkToken(call: Call) {
  const { isValid, validateUrl } = tokenOf(call.world, call.user.id, call.origin)
  return { data: { hasDemateAccount: hasAccount(call), isTokenValid: isValid, validateUrl: validateUrl ?? '' } }
}

function getStaticIpConfig({ world, user }: Call) {
  const [staticIp] = staticIpsOf(world, user.id)
  const orderManagers = staticIp
    ? [{ id: 1, name: 'Order Manager 1', staticIp, port: 8443, healthLatency: 18, isOnline: true }]
    : []
  return { data: { orderManagerCount: orderManagers.length, orderManagers } }
}

function checkFunds(call: Call) {
  if (!hasAccount(call)) return { data: { fundsError: 'No broker account is connected.' } }
  const funds = { available: 182_450.75, usedMargin: 64_300, totalBalance: 246_750.75, minimumToTrade: 25_000 }
  return { data: { fundsError: '', funds, hasEnoughFunds: funds.available >= funds.minimumToTrade } }
}

export const liveTest: Serves<'liveTest'> = {
  checkToken: { flat: checkToken },
  getStaticIpConfig: { flat: getStaticIpConfig },
  checkFunds: { flat: checkFunds },
}
