import { Hono, type Context } from 'hono'
import type { AdminPlanDetailAnswer, AdminPlansAnswer, InvestmentBotConfig } from '@/types/investment'
import type { Data } from '@/types/remote/answers'
import { callOf, type Call, type Env } from '../http/context'
import { check, notFound } from '../http/refusal'
import { isRecord } from '@/shared/storedJson'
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
import { forStaff } from './staffOnly'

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
  const [totalSeats, seatCost] = [args.number('seat_count') ?? 0, args.number('seat_cost') ?? 0]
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

/** Of the seats and the budget, one is given and the other follows. */
function edit(call: Call, plan: PlanRecord): void {
  const { world, args } = call
  const seatCost = args.number('seat_cost') ?? plan.seatCost
  const seatMode = args.has('total_budget') ? 'budget_derived' : 'explicit'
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

/** A step in the life of the plan that the address names. Its answer holds what became of the plan. */
const step = (take: (call: Call, plan: PlanRecord) => PlanRecord | void) => (context: Context<Env>) => {
  const call = callOf(context)
  const plan = call.world.investments.plans.find(({ id }) => id === Number(context.req.param('id')))
  if (!plan) throw notFound('Plan')
  return context.json({ data: { plan: toWholePlan(call.world, take(call, plan) ?? plan) } })
}

export const adminInvestmentRoutes = new Hono<Env>()
  .use('/investment-plans/*', forStaff)
  .use('/investment-accounts/*', forStaff)

  .get('/investment-plans', (context) => {
    const { world, args } = callOf(context)
    const plans = selected(world.investments.plans, args, RULES).reverse()
    return context.json<Data<AdminPlansAnswer>>({
      data: {
        plans: plans.map((plan) => toStaffPlan(world, plan)),
        stats: Object.fromEntries(plans.map((plan) => [String(plan.id), toPlanStats(world, plan)])),
      },
    })
  })
  .post('/investment-plans', (context) => {
    const call = callOf(context)
    return context.json({ data: { plan: toWholePlan(call.world, create(call)) } })
  })
  .get('/investment-plans/stats', (context) => context.json({ data: investmentStats(callOf(context).world) }))
  .get('/investment-plans/:id', (context) => {
    const { world } = callOf(context)
    const plan = world.investments.plans.find(({ id }) => id === Number(context.req.param('id')))
    return context.json<Data<AdminPlanDetailAnswer>>({
      data: plan ? { plan: toWholePlan(world, plan), stats: toDetailStats(world, plan) } : {},
    })
  })
  .put('/investment-plans/:id', step(edit))
  .post(
    '/investment-plans/:id/publish',
    step((_, plan) => publishPlan(plan)),
  )
  .post(
    '/investment-plans/:id/cancel',
    step(({ world }, plan) => cancelPlan(world, plan)),
  )
  .post(
    '/investment-plans/:id/deploy',
    step(({ world, args }, plan) => {
      deployPlan(world, plan, { fill: args.flag('fill_with_admin_seats') ?? false })
      startTrading(world, plan)
    }),
  )
  .post(
    '/investment-plans/:id/duplicate',
    step(({ world, user, args }, plan) => {
      check({ name: !args.has('name') && 'The plan needs a name.' })
      return duplicatePlan(world, plan, args.text('name') ?? '', user)
    }),
  )
  .post('/investment-plans/:id/payouts/initiate', (context) => {
    const { world } = callOf(context)
    const plan = world.investments.plans.find(({ id }) => id === Number(context.req.param('id')))
    if (!plan) throw notFound('Plan')
    return context.json({ data: { payouts: payOut(world, plan).map((payout) => toPayout(world, payout)) } })
  })

  .get('/investment-accounts', (context) =>
    context.json({ data: callOf(context).world.investments.accounts.map(toAccount) }),
  )
  .post('/investment-accounts', (context) => {
    const { world, args } = callOf(context)
    const [label, demateName] = [args.text('label') ?? '', args.text('demate_name') ?? '']
    check({
      label: !label && 'The account needs a label.',
      demate_name: !demateName && 'The demat account needs a name.',
    })
    return context.json({ data: { account: toAccount(addAccount(world, { label, demateName })) } })
  })
