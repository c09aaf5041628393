import { userSearch } from '@/admin/users/widgets/searchUsers'
import { answerData, answerRows, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { plansIn } from '@/shared/catalogues/plans'
import type { SearchOption } from '@/shared/forms/fields'
import type { CloudProvider } from '@/types/cloudServer'
import type { TraderManager } from '@/types/traderManager'
import { readNow, type Reading } from '../card/readings'

export async function fetchTraderManagers(): Promise<Reading<TraderManager>[]> {
  return answerRows(await remoteCall('traderManager', 'list')).map(readNow)
}

export async function fetchProviders(): Promise<readonly CloudProvider[]> {
  return recordsOf((await remoteCall('traderManager', 'cloudProviders')).providers)
}

const option = (id: number, name: string, more = '') => ({ value: id, label: `#${id} — ${name}${more}` })

const MOST = 20
async function findBots(search: string): Promise<SearchOption<number>[]> {
  const found = answerRows(await remoteCall('admin', 'getAllBots', { search, limit: MOST }))
  return found.map(({ id, name }) => ({ ...option(id, name || 'Bot'), short: `#${id} ${name || 'Bot'}` }))
}

/** Bots and users are too many for a list, so the service finds those that fit what is typed. */
export function assignableSearches() {
  const findUsers = userSearch({ byEmail: true })
  return {
    bot: findBots,
    async user(text: string): Promise<SearchOption<number>[]> {
      const users = await findUsers(text)
      return users.map(({ value: id, label, caption }) => {
        const named = option(id, label)
        return { ...named, caption, short: named.label }
      })
    },
  }
}

export type Allocatables = Record<'plan' | 'demate_account', SearchOption<number>[]>
/** Fetches the plans and accounts that can be assigned to a new machine. If either load fails, neither is offered. */
export async function fetchEntities(): Promise<Allocatables> {
  const [plans, accounts] = await Promise.all([
    remoteCall('admin', 'adminPlansList'),
    remoteCall('traderManager', 'demateAccountList'),
  ])
  return {
    plan: plansIn(answerData(plans)).map(({ id, name, cost }) => option(id, name || 'Plan', ` (${cost || 0})`)),
    demate_account: answerRows(accounts).map(({ id, name, user_email, provider_name }) =>
      option(id, name ?? '', ` (${user_email || provider_name || '?'})`),
    ),
  }
}
