import type { Call } from '../http/context'
import { positionsByBot, toBot } from '../world/botRecord'
import type { Serves } from '../http/serves'
import { adminBots } from './adminBots'
import { adminDerivatives } from './adminDerivatives'
import { adminDiscountCodes } from './adminDiscountCodes'
import { adminPlans } from './adminPlans'
import { adminRevenue } from './adminRevenue'
import { adminStaff } from './adminStaff'
import { adminProviders } from './adminProviders'
import { adminTradesList } from './adminTrades'
import { adminUsers } from './adminUsers'
import { adminUserView } from './adminUserView'
import { deleteTradesAndBotData } from './dataDeletion'
import { impersonateUser, stopImpersonating } from './impersonation'
import { userList } from './userLists'
import { pageOf, periodIn } from './lists'
import { staffOnly } from './staffOnly'

function getPlans({ world, args }: Call<'includeInactive'>) {
  const offered = world.plans.filter(({ status }) => status || args.flag('includeInactive'))
  return { data: offered.map(({ id, name, cost }) => ({ id, name, cost })) }
}

function adminBotsList({ world, args }: Call) {
  const positions = positionsByBot([...world.positions.values()])
  const period = periodIn(world, args)
  return pageOf(
    world.bots.map((bot) => toBot(world, bot, positions.get(bot) ?? [], period)),
    args,
    10_000,
  )
}

export const admin: Serves<'admin'> = {
  ...adminBots,
  ...adminDerivatives,
  ...adminDiscountCodes,
  ...adminPlans,
  ...adminRevenue,
  ...adminStaff,
  ...adminProviders,
  ...adminUsers,
  ...adminUserView,
  ...staffOnly({
    userList: { flat: userList },
    getPlans: { flat: getPlans },
    adminBotsList: { flat: adminBotsList },
    adminTradesList: { flat: adminTradesList },
    deleteTradesAndBotData: { flat: deleteTradesAndBotData },
    impersonateUser: { nested: impersonateUser },
  }),
  stopImpersonating: { nested: stopImpersonating },
}
