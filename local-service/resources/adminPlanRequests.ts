import type { PlanUpgradeRequest } from '@/types/planRequest'
import type { Call } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import type { UpgradeRequest } from '../world/billing/billing'
import { decideRequest } from '../world/billing/payments'
import { serverTimeText } from '../world/calendar'
import type { World } from '../world/world'
import { pageOf, selected } from './lists'

function toPlanRequest(world: World, request: UpgradeRequest): PlanUpgradeRequest {
  const { id, userId, currentPlan, plan, status, decidedAt, decidedBy } = request
  const name = world.person(userId)?.name ?? ''
  return {
    id,
    user: { id: userId, name },
    user_id: userId,
    user_name: name,
    current_plan: currentPlan && { name: currentPlan.name },
    current_plan_name: currentPlan?.name,
    requested_plan: { name: plan.name },
    requested_plan_name: plan.name,
    status,
    payment_method: request.paymentMethod,
    payment_reference: request.paymentReference,
    user_note: request.userNote,
    admin_note: request.adminNote,
    created_at: serverTimeText(request.createdAt),
    approved_at: decidedAt === null ? null : serverTimeText(decidedAt),
    approved_by_user: decidedBy === null ? null : { name: decidedBy },
  }
}

function listPlanUpgradeRequests({ world, args }: Call) {
  const newestFirst = [...world.billing.requests].reverse()
  const found = selected(newestFirst, args, { filters: { status: ({ status }, value) => status === value } })
  const { data, meta } = pageOf(found, args, 100)
  return { data: data.map((request) => toPlanRequest(world, request)), meta }
}

const decide =
  (status: 'approved' | 'rejected') =>
  ({ world, user, args }: Call) => {
    const request = world.billing.requests.find(({ id }) => id === args.number('id'))
    if (!request) throw notFound('Request')
    if (request.status !== 'pending') throw new Refusal(422, { message: `This request is ${request.status} already.` })
    decideRequest(world, request, { status, by: user, note: args.text('admin_note') })
    return { success: true }
  }

/** Users' requests for another plan, and the staff's decisions on them. */
export const planRequestMethods = {
  listPlanUpgradeRequests: { flat: listPlanUpgradeRequests },
  approvePlanUpgradeRequest: { nested: decide('approved') },
  rejectPlanUpgradeRequest: { nested: decide('rejected') },
}
