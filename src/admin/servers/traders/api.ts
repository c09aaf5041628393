import { answerData, answerRows, remoteCall } from '@/app/remoteCall'
import type { SearchOption } from '@/shared/fields'
import { plansIn } from '@/shared/plans'
import { recordsOf } from '@/shared/rows'
import type { Bot } from '@/types/bot'
import type { CloudProvider } from '@/types/cloudServer'
import type { DematAccountChoice } from '@/types/orderManager'
import type { PlanList } from '@/types/plan'
import type { AllocatableType, TraderManager } from '@/types/traderManager'
import type { UserRecord } from '@/types/user'
import { readNow, type Reading } from '../card/readings'

const MOST = 500

export async function fetchTraderManagers(): Promise<Reading<TraderManager>[]> {
  return answerRows<TraderManager>(await remoteCall('traderManager', 'list')).map(readNow)
}

export async function fetchProviders(): Promise<readonly CloudProvider[]> {
  return recordsOf((await remoteCall('traderManager', 'cloudProviders')).providers)
}

export type Allocatables = Record<AllocatableType, SearchOption<number>[]>
/** All that can be assigned to a new machine, or nothing of it. */
export async function fetchEntities(): Promise<Allocatables> {
  const [bots, users, plans, accounts] = await Promise.all([
    remoteCall('admin', 'adminBotsList', { per_page: MOST }),
    remoteCall('admin', 'userList', { per_page: MOST }),
    remoteCall('admin', 'adminPlansList'),
    remoteCall('traderManager', 'demateAccountList'),
  ])
  const option = (id: number, name: string, more = '') => ({ value: id, label: `#${id} — ${name}${more}` })
  return {
    bot: answerRows<Bot>(bots).map(({ id, name }) => ({
      ...option(id, name || 'Bot'),
      short: `#${id} ${name || 'Bot'}`,
    })),
    user: answerRows<UserRecord>(users).map(({ id, name, email }) => option(id, name || email || 'User')),
    plan: plansIn(answerData<PlanList>(plans)).map(({ id, name, cost }) =>
      option(id, name || 'Plan', ` (${cost || 0})`),
    ),
    demate_account: answerRows<DematAccountChoice>(accounts).map(({ id, name, user_email, provider_name }) =>
      option(id, name ?? '', ` (${user_email || provider_name || '?'})`),
    ),
  }
}
