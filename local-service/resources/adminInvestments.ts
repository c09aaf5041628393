import type { InvestmentBotConfig } from '@/types/investment'
import type { AdminInvestmentPaths } from '@/types/remote/paths/investments'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound } from '../http/refusal'
import { isRecord } from '@/shared/answers/rows'
import { dayNumber, dayText } from '../world/calendar'
import { toAccount, toDetailStats, toPayout, toPlanStats, toStaffPlan, toWholePlan } from '../world/investments/answers'
import { filledSeats, investmentStats } from '../world/investments/figures'
import {
  addPlan,
  cancelPlan,
  deployPlan,
  duplicatePlan,
  payOut,
  publishPlan,
  startTrading,
} from '../world/investments/life'
import type { PlanRecord } from '../world/investments/records'
import { addAccount } from '../world/investments/usual'
import { money } from '../world/random'
import { selected, type ListRules } from './lists'

const RULES: ListRules<PlanRecord> = {
  searched: ({ name }) => [name],
  filters: {
    status: (plan, value) => plan.status === value,
    is_paper: (plan, value) => String(plan.isPaper) === value,
    investment_admin_account_id: (plan, value) => String(plan.account?.id) === value,
    date_from: (plan, value) => dayText(dayNumber(plan.createdAt)) >= value,
    date_to: (plan, value) => dayText(dayNumber(plan.createdAt)) <= value,
  },
}

const accountIn = ({ world, args }: Call) =>
  world.investments.accounts.find(({ id }) => id === args.number('investment_admin_account_id')) ?? null

function create(call: Call): PlanRecord {
  const { world, user, args } = call
  const { bot_config } = args.fields
  const botConfig: InvestmentBotConfig = isRecord(bot_config) ? bot_config : {}
  const account = accountIn(call)
  const totalSeats = args.number('seat_count') ?? 0
  const seatCost = args.number('seat_cost') ?? 0
  check({
    name: !args.has('name') && 'The plan needs a name.',
    seat_count: !(Number.isInteger(totalSeats) && totalSeats > 0) && 'The plan needs at least one seat.',
    seat_cost: !(seatCost > 0) && 'A seat must cost something.',
    investment_admin_account_id: !account && 'Choose an account.',
  })
  return addPlan(world, {
    name: args.text('name') ?? '',
    description: args.text('description') ?? '',
    isPaper: args.flag('is_paper') ?? false,
    seatCost,
    totalSeats,
    account,
    creatorId: user.id,
    botConfig,
  })
}

/** Staff give either the number of seats or the budget; the other follows from it. */
function edit(call: Call, plan: PlanRecord): void {
  const { world, args } = call
  const seatCost = args.number('seat_cost') ?? plan.seatCost
  const seatMode = args.has('total_budget') ? 'budget_derived' : 'explicit'
  // The small addend makes up for rounding: 0.3 / 0.1 is a little less than 3.
  const asked = args.has('total_budget') ? Math.floor((args.number('total_budget') ?? 0) / seatCost + 1e-9) : null
  const totalSeats = asked ?? args.number('seat_count') ?? plan.totalSeats
  const filled = filledSeats(world, plan)
  check({
    name: !args.has('name') && 'The plan needs a name.',
    seat_cost:
      (!(seatCost > 0) && 'A seat must cost something.') ||
      (filled > 0 && seatCost !== plan.seatCost && 'Seats have been sold at the present price.'),
    seat_count: !(totalSeats >= Math.max(1, filled)) && `At least ${Math.max(1, filled)} seats are needed.`,
  })
  Object.assign(plan, {
    name: args.text('name') ?? plan.name,
    description: args.text('description') ?? '',
    isPaper: args.flag('is_paper') ?? plan.isPaper,
    seatCost: money(seatCost),
    totalSeats,
    seatMode,
    maxSeatsPerBot: args.number('max_seats_per_bot'),
    account: 'investment_admin_account_id' in args.fields ? accountIn(call) : plan.account,
  } satisfies Partial<PlanRecord>)
}

/** Makes the answer to a step in a plan's life: finds the plan, takes the step, and shows the plan as it is then. */
const step = (take: (call: Call, plan: PlanRecord) => PlanRecord | void) => (call: Call & { at: { id: string } }) => {
  const plan = call.world.investments.plans.find(({ id }) => id === Number(call.at.id))
  if (!plan) throw notFound('Plan')
  return { data: { plan: toWholePlan(call.world, take(call, plan) ?? plan) } }
}

export const adminInvestmentPaths: ServesPaths<keyof AdminInvestmentPaths> = {
  'GET /admin/investment-plans': ({ world, args }) => {
    const plans = selected(world.investments.plans, args, RULES).reverse()
    return {
      data: {
        plans: plans.map((plan) => toStaffPlan(world, plan)),
        stats: Object.fromEntries(plans.map((plan) => [String(plan.id), toPlanStats(world, plan)])),
      },
    }
  },
  'POST /admin/investment-plans': (call) => ({ data: { plan: toWholePlan(call.world, create(call)) } }),
  'GET /admin/investment-plans/stats': ({ world }) => ({ data: investmentStats(world) }),
  'GET /admin/investment-plans/:id': ({ world, at }) => {
    const plan = world.investments.plans.find(({ id }) => id === Number(at.id))
    return {
      data: plan ? { plan: toWholePlan(world, plan), stats: toDetailStats(world, plan) } : {},
    }
  },
  'PUT /admin/investment-plans/:id': step(edit),
  'POST /admin/investment-plans/:id/publish': step((_, plan) => publishPlan(plan)),
  'POST /admin/investment-plans/:id/cancel': step(({ world }, plan) => cancelPlan(world, plan)),
  'POST /admin/investment-plans/:id/deploy': step(({ world, args }, plan) => {
    deployPlan(world, plan, { fill: args.flag('fill_with_admin_seats') ?? false })
    startTrading(world, plan)
  }),
  'POST /admin/investment-plans/:id/duplicate': step(({ world, user, args }, plan) => {
    check({ name: !args.has('name') && 'The plan needs a name.' })
    return duplicatePlan(world, plan, args.text('name') ?? '', user)
  }),
  'POST /admin/investment-plans/:id/payouts/initiate': ({ world, at }) => {
    const plan = world.investments.plans.find(({ id }) => id === Number(at.id))
    if (!plan) throw notFound('Plan')
    return { data: { payouts: payOut(world, plan).map((payout) => toPayout(world, payout)) } }
  },
  'GET /admin/investment-accounts': ({ world }) => ({ data: world.investments.accounts.map(toAccount) }),
  'POST /admin/investment-accounts': ({ world, args }) => {
    const label = args.text('label') ?? ''
    const demateName = args.text('demate_name') ?? ''
    check({
      label: !label && 'The account needs a label.',
      demate_name: !demateName && 'The demat account needs a name.',
    })
    return { data: { account: toAccount(addAccount(world, { label, demateName })) } }
  },
}
