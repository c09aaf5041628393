import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { strategyDashboard } from '../world/strategyDashboard'
import { adminBots } from './adminBots'
import { adminDerivatives } from './adminDerivatives'
import { adminEnvironment } from './adminEnvironment'
import { adminLogFiles } from './adminLogFiles'
import { adminLogs } from './adminLogs'
import { adminDiscountCodes } from './adminDiscountCodes'
import { adminMachines } from './adminMachines'
import { adminPlans } from './adminPlans'
import { adminQueues } from './adminQueues'
import { adminReports } from './adminReports'
import { adminRevenue } from './adminRevenue'
import { adminPlatform } from './adminPlatform'
import { adminStaff } from './adminStaff'
import { adminProviders } from './adminProviders'
import { adminTrades } from './adminTrades'
import { adminUsage } from './adminUsage'
import { adminUsers } from './adminUsers'
import { adminUserView } from './adminUserView'
import { deleteTradesAndBotData } from './dataDeletion'
import { impersonateUser, stopImpersonating } from './impersonation'
import { periodIn } from './lists'
import { userList } from './userLists'
import { staffOnly } from './staffOnly'

function getPlans({ world, args }: Call<'includeInactive'>) {
  const offered = world.plans.filter(({ status }) => status || args.flag('includeInactive'))
  return { data: offered.map(({ id, name, cost }) => ({ id, name, cost })) }
}

const strategies = ({ world, args }: Call) => ({ data: strategyDashboard(world, periodIn(world, args)) })

export const admin: Serves<'admin'> = {
  ...adminBots,
  ...adminDerivatives,
  ...adminEnvironment,
  ...adminLogFiles,
  ...adminLogs,
  ...adminDiscountCodes,
  ...adminMachines,
  ...adminPlans,
  ...adminQueues,
  ...adminReports,
  ...adminRevenue,
  ...adminPlatform,
  ...adminStaff,
  ...adminProviders,
  ...adminTrades,
  ...adminUsage,
  ...adminUsers,
  ...adminUserView,
  ...staffOnly({
    userList: { flat: userList },
    strategyDashboard: { flat: strategies },
    getPlans: { flat: getPlans },
    deleteTradesAndBotData: { flat: deleteTradesAndBotData },
    impersonateUser: { nested: impersonateUser },
  }),
  stopImpersonating: { nested: stopImpersonating },
}
