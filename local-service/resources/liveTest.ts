import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { runningManagersOf } from '../world/orderManagers'
import { fundsOf, NO_ACCOUNT } from '../world/funds'
import { tokenOf } from './broker'

const hasAccount = ({ world, user }: Call) => world.accountsAtBrokersOf(user.id).length > 0

function checkToken(call: Call) {
  const { isValid, validateUrl } = tokenOf(call.world, call.user.id, call.origin)
  return { data: { hasDemateAccount: hasAccount(call), isTokenValid: isValid, validateUrl: validateUrl ?? '' } }
}

function getStaticIpConfig({ world, user }: Call) {
  const orderManagers = runningManagersOf(world, user.id).map(({ id, name, staticIp }) => ({
    id,
    name,
    staticIp,
    port: 8443,
    healthLatency: 18,
    isOnline: true,
  }))
  return { data: { orderManagerCount: orderManagers.length, orderManagers } }
}

function checkFunds({ world, user }: Call) {
  const funds = fundsOf(world, user.id)
  if (!funds) return { data: { fundsError: NO_ACCOUNT } }
  return { data: { fundsError: '', funds, hasEnoughFunds: funds.available >= funds.minimumToTrade } }
}

export const liveTest: Serves<'liveTest'> = {
  checkToken: { flat: checkToken },
  getStaticIpConfig: { flat: getStaticIpConfig },
  checkFunds: { flat: checkFunds },
}
