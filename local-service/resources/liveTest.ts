import type { Call } from '../http/context'
import { brokerPageFor } from './broker'
import type { Serves } from '../http/serves'

const hasAccount = ({ world, user }: Call) => world.brokerAccounts.some(({ userId }) => userId === user.id)

function checkToken(call: Call) {
  const hasDemateAccount = hasAccount(call)
  return {
    data: {
      hasDemateAccount,
      isTokenValid: hasDemateAccount && call.user.hasBrokerToken,
      validateUrl: brokerPageFor(call.user, call.origin),
    },
  }
}

function getStaticIpConfig(call: Call) {
  const orderManagers = hasAccount(call)
    ? [{ id: 1, name: 'Order Manager 1', staticIp: '203.0.113.24', port: 8443, healthLatency: 18, isOnline: true }]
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
