import { Hono } from 'hono'
import { money } from '@/shared/formats/formatters'
import type { InvestmentPaths } from '@/types/remote/paths/investments'
import type { Call, Env } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import { returnAddress, standInPage } from '../http/standInPage'
import { toPayout, toPlan, toSeat } from '../world/investments/answers'
import { isHeld, seatsOf } from '../world/investments/figures'
import { buySeats, endOrder, grantSeats, withdraw } from '../world/investments/life'
import type { PlanRecord } from '../world/investments/records'
import { summaryOf } from '../world/investments/summary'

/** Finds a plan that the user may see: any that has left the draft stage. */
function planIn({ world }: Call, id: string): PlanRecord | undefined {
  return world.investments.plans.find((plan) => plan.id === Number(id) && plan.status !== 'draft')
}

export const investmentPaths: ServesPaths<keyof InvestmentPaths> = {
  'GET /investment-plans': ({ world }) => {
    const plans = world.investments.plans.filter(({ status }) => status === 'open' || status === 'deployed')
    return { data: plans.map((plan) => toPlan(world, plan)) }
  },
  'GET /investment-plans/:id': (call) => {
    const { world, user } = call
    const plan = planIn(call, call.at.id)
    const own = plan && seatsOf(world, plan).findLast((seat) => seat.userId === user.id)
    return {
      data: plan ? { plan: toPlan(world, plan), ...(own && isHeld(own) && { user_seat: toSeat(world, own) }) } : {},
    }
  },
  'POST /investment-plans/:id/purchase': (call) => {
    const plan = planIn(call, call.at.id)
    if (!plan) throw notFound('Plan')
    const order = buySeats(call.world, plan, call.user.id, call.args.number('seat_count') ?? 0)
    const checkout_url = order && `${call.origin}/auth/seats?${new URLSearchParams({ order: order.reference })}`
    return { data: { is_paper: plan.isPaper, checkout_url } }
  },
  'GET /my-investments': ({ world, user }) => ({ data: summaryOf(world, user.id) }),
  'GET /my-investments/payouts': ({ world, user }) => {
    const own = world.investments.payouts
      .filter(({ userId }) => userId === user.id)
      .sort((one, other) => other.to - one.to || other.id - one.id)
    return { data: own.map((payout) => toPayout(world, payout)) }
  },
  'POST /my-investments/payouts/:id/withdraw': ({ world, user, at }) => {
    const id = Number(at.id)
    const payout = world.investments.payouts.find((one) => one.id === id && one.userId === user.id)
    if (!payout) throw notFound('Payout')
    withdraw(world, payout)
    return { success: true }
  },
}

/** The page on which seats are paid for. */
export const seatCheckoutPage = new Hono<Env>()
  .get('/', (context) => {
    const { world } = context.var
    const order = world.investments.orders.find(({ reference }) => reference === context.req.query('order'))
    const plan = world.investments.plans.find(({ id }) => id === order?.planId)
    if (!order || !plan)
      return context.html(
        standInPage('This checkout has ended', 'a checkout', [{ text: 'Back', link: '/investment-plans' }]),
      )
    const answer = (choice: string) => `/auth/seats/${choice}?${new URLSearchParams({ order: order.reference })}`
    const title = `${plan.name}, ${order.seatCount} seats: ${money.whole(order.seatCount * plan.seatCost)}`
    const choices = [
      { text: 'Pay', link: answer('paid') },
      { text: 'Pay through a bank that never confirms', link: answer('silent') },
      { text: 'Cancel', link: answer('cancelled') },
    ]
    return context.html(standInPage(title, 'the checkout of seats', choices))
  })

  .get('/:choice', (context) => {
    const { world } = context.var
    const choice = context.req.param('choice')
    const reference = context.req.query('order')
    const isOpen = choice === 'silent'
    const order = isOpen
      ? world.investments.orders.find((one) => one.reference === reference)
      : endOrder(world, reference)
    const plan = world.investments.plans.find(({ id }) => id === order?.planId)
    if (!order || !plan) return context.redirect('/investment-plans')
    const isPaid = choice === 'paid' && plan.status === 'open'
    if (isPaid) grantSeats(world, plan, order.userId, order.seatCount)
    // The provider thanks the payer before the bank has confirmed the payment.
    const isThanked = isPaid || isOpen
    const result: Record<string, string> = isThanked ? { purchase: 'success', seats: String(order.seatCount) } : {}
    return context.redirect(returnAddress(`investment-plans/${plan.id}`, false, result))
  })
