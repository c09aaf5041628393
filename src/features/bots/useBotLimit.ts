import { computed, ref } from 'vue'
import { usePlanStore } from '@/stores/planStore'

/**
 * Whether the user's plan has room for another bot beside `count`. Nothing counts as room before the plan has answered:
 * `learn` asks it. Without a count there is nothing to judge.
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
      // The former plan's limit may still be there.
      isReached: isJudged && planStore.areLimitsKnown && !canAdd,
      hasRoom: !isJudged || (isAsked.value && canAdd),
    }
  })

  return { limit, learn }
}
