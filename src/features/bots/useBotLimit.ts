import { computed, ref } from 'vue'
import { usePlanStore } from '@/stores/planStore'

/**
 * Tells whether the user's plan has room for another bot, when there are `count` already. Until `learn` has asked for the
 * plan the answer is no. Without a count it is yes: the service judges then.
 */
export function useBotLimit(count: () => number | null | undefined) {
  const planStore = usePlanStore()
  const isAsked = ref(planStore.areLimitsKnown)

  async function learn(): Promise<void> {
    isAsked.value = planStore.areLimitsKnown
    await planStore.ensureLimits()
    isAsked.value = true
  }

  const limit = computed(() => {
    const bots = count()
    const { canAdd, current, max } = planStore.getBotLimitStatus(bots ?? 0)
    const isJudged = bots !== null && bots !== undefined
    return {
      current,
      max: max ?? 0,
      // While the limits aren't known, the store may still hold those of a former plan.
      isReached: isJudged && planStore.areLimitsKnown && !canAdd,
      hasRoom: !isJudged || (isAsked.value && canAdd),
    }
  })

  return { limit, learn }
}
