import { answerData, remoteCall } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { isActive } from '@/shared/catalogues/plans'
import { toNumber } from '@/shared/formats/formatters'
import { useAction } from '@/shared/steps/useAction'
import type { SubscriptionPlan } from '@/types/plan'
import { presentPlan } from '../widgets/fetchPlans'

/** The steps behind the buttons of a plan. `load` loads the plans again afterwards. */
export function usePlanActions(load: () => Promise<boolean>) {
  const follow = { timeout: 2000, record: 'plan', shows: load }

  const switching = useAction(
    (plan: SubscriptionPlan) => remoteCall('admin', 'updatePlan', { data: { id: plan.id, status: !isActive(plan) } }),
    {
      ...follow,
      recheck: load,
      done: (_answer, plan) => (isActive(plan) ? 'Plan deactivated' : 'Plan activated'),
      failed: always('Failed to update plan status'),
      label: 'Failed to toggle plan status',
    },
  )

  const removal = useAction(
    async ({ id }: SubscriptionPlan) => answerData(await remoteCall('admin', 'deletePlan', { data: { id } })),
    {
      ...follow,
      ask: async (plan) => ({
        title: 'Confirm Delete',
        message: removalQuestion(await presentPlan(plan)),
        danger: true,
      }),
      done: (answer) => answer?.message || 'Plan deleted successfully',
      failed: always('Failed to delete plan'),
      label: 'Failed to delete plan',
    },
  )

  return { switching, removal }
}

function removalQuestion({ name, subscribers_count }: SubscriptionPlan): string {
  const question = `Are you sure you want to delete "${name}"?`
  const held = toNumber(subscribers_count)
  if (held <= 0) return question
  return `${question}\n\nThis plan has ${held} subscriber(s). The plan will be deactivated instead of deleted.`
}
