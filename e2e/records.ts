import type { Person } from '../local-service/world/people'
import { isStaff } from '../local-service/world/people'
import type { World } from '../local-service/world/world'

type Find = (world: World, isTheirs: (owner: { userId: number }) => boolean) => number | string | undefined

const bot =
  (isEnterprise: boolean): Find =>
  ({ bots }, isTheirs) =>
    bots.find((one) => one.isEnterprise === isEnterprise && isTheirs(one))?.id

const positionOf = ({ positions }: World, isTheirs: Parameters<Find>[1], isEnterprise: boolean) =>
  [...positions.values()].find(({ bot }) => bot.isEnterprise === isEnterprise && isTheirs(bot))

const trade =
  (isEnterprise: boolean): Find =>
  (world, isTheirs) =>
    positionOf(world, isTheirs, isEnterprise)?.id

const contract: Find = (world, isTheirs) => positionOf(world, isTheirs, false)?.contract.id

/** Finds a record for each kind of screen, named by the part of the address before the record's id. */
const finders: Record<string, Find> = {
  bots: bot(false),
  'enterprise-bots': bot(true),
  trades: trade(false),
  'enterprise-trades': trade(true),
  derivative: contract,
  derivatives: contract,
  backtest: ({ backtests }, isTheirs) => backtests.find(isTheirs)?.id,
  support: ({ conversations }, isTheirs) => conversations.find(isTheirs)?.id,
  users: ({ people }) => people.find((person) => !isStaff(person))?.id,
  'investment-plans': ({ investments }) => investments.plans.find(({ status }) => status === 'open')?.id,
  market: () => 'nifty_50',
  campaigns: ({ campaigns }) => campaigns[0]?.id,
  'trader-managers': ({ traderManagers }) => traderManagers[0]?.id,
  blog: ({ blogPosts }) => blogPosts[0]?.id,
}

/**
 * Puts a record that the person may see into an address of the route table. `none`: the person has no such record.
 * `unknown`: no finder knows which records the address shows.
 */
export function withRecord(path: string, world: World, person?: Person): { path: string; record?: 'none' | 'unknown' } {
  const [, kind = '', parameter] = /([^/]+)\/(:\w+)/.exec(path) ?? []
  if (!parameter) return { path }
  const id = finders[kind]?.(world, ({ userId }) => !person || isStaff(person) || userId === person.id)
  if (id !== undefined) return { path: path.replace(parameter, String(id)) }
  return { path: path.replace(parameter, '1'), record: kind in finders ? 'none' : 'unknown' }
}
