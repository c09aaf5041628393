import { apiErrorMessage } from '@/shared/answers/failures'
import { money, toNumber } from '@/shared/formats/formatters'
import type { Tone } from '@/shared/formats/tones'
import type { Question } from '@/shared/steps/confirmAction'
import { useAction } from '@/shared/steps/useAction'
import { useInvestmentStore } from '@/stores/investmentStore'
import type { InvestmentPlanStatus, StaffInvestmentPlan } from '@/types/investment'
import { availableSeats } from './availableSeats'

/** A step in the life of a plan, such as publishing it. */
export interface PlanStep {
  name: string
  icon: string
  tone?: Tone
  /** The status that a plan must have for this step. */
  from: InvestmentPlanStatus
  /** Without a question, a click takes the step at once. */
  ask?: Question & { message: string }
  /** Whether the administrators take the seats that nobody has bought. */
  fills?: boolean
  send: (plans: ReturnType<typeof useInvestmentStore>, id: number) => Promise<unknown>
  done: string
  failed: string
}

const PUBLISH: PlanStep = {
  name: 'Publish',
  icon: 'publish',
  tone: 'profit',
  from: 'draft',
  send: (plans, id) => plans.publishPlan(id),
  done: 'Plan published',
  failed: 'Publish failed',
}

const deploy = (name: string, message: string, fill: boolean): PlanStep => ({
  name,
  icon: 'rocket_launch',
  from: 'open',
  ask: { title: 'Deploy Plan', message },
  fills: fill,
  send: (plans, id) => plans.deployPlan(id, fill),
  done: 'Plan deployed',
  failed: 'Deploy failed',
})

const PAY_OUT: PlanStep = {
  name: 'Initiate Payouts',
  icon: 'payments',
  from: 'deployed',
  send: (plans, id) => plans.initiatePayouts(id),
  done: 'Payouts initiated',
  failed: 'Initiate failed',
}

const cancel = (name: string, message: string): PlanStep => ({
  name,
  icon: 'cancel',
  tone: 'loss',
  from: 'open',
  ask: { title: 'Cancel Plan', message, danger: true },
  send: (plans, id) => plans.cancelPlan(id),
  done: 'Plan cancelled',
  failed: 'Cancel failed',
})

/** The steps that the list offers. Each of them asks first, since a click can easily hit the wrong row. */
export const LIST_STEPS = {
  publish: {
    ...PUBLISH,
    ask: { title: 'Publish Plan', message: 'Publish this plan and make it available for seat purchases?' },
  },
  deploy: {
    ...deploy('Deploy', 'Deploy this plan and create the trading bot?', false),
    done: 'Plan deployed successfully',
  },
  payOut: {
    ...PAY_OUT,
    ask: { title: 'Initiate Payouts', message: 'Calculate and initiate weekly payouts for all active seat holders?' },
  },
  cancel: {
    ...cancel('Cancel', 'This will refund all seat purchasers. Continue?'),
    done: 'Plan cancelled and refunds issued',
  },
} satisfies Record<string, PlanStep>

/** The steps that a plan's own view offers, in the order of their buttons. */
export const VIEW_STEPS: readonly PlanStep[] = [
  PUBLISH,
  deploy('Deploy (Auto Fill)', 'Deploy and fill remaining seats with admin?', true),
  deploy('Deploy (As Is)', 'Deploy with current seat holders only?', false),
  PAY_OUT,
  cancel('Cancel & Refund', 'Refund all seat purchasers?'),
]

/** What the administrators take on when they fill up a plan. Nobody pays for seats in a plan that trades on paper. */
function seatsToFill(plan: StaffInvestmentPlan): string {
  const count = availableSeats(plan)
  const seats = `${count} free ${count === 1 ? 'seat' : 'seats'}`
  return plan.is_paper ? seats : `${seats} for ${money.whole(count * toNumber(plan.seat_cost))}`
}

/** Takes plans through their steps, one at a time for each plan. `reload` loads what the screen shows of the plans. */
export function usePlanSteps(reload: () => Promise<boolean>) {
  const plans = useInvestmentStore()
  return useAction((plan: StaffInvestmentPlan, step: PlanStep) => step.send(plans, plan.id), {
    // The question names the plan, so that a click on the wrong row gets noticed.
    async ask(plan, { ask, fills }) {
      if (!ask) return ''
      // Seats may have been sold, and their price changed, since the plan was loaded.
      const present = fills ? (await plans.fetchAdminPlanDetail(plan.id)).plan : undefined
      const named = fills ? `${plan.name}: ${seatsToFill(present ?? plan)}` : plan.name
      return { ...ask, message: `${ask.message}\n\n${named}`, escapable: true }
    },
    done: (_answer, _plan, { done }) => done,
    failed: (error, _plan, { failed }) => apiErrorMessage(error, failed),
    record: 'investment plan',
    shows: reload,
  })
}
