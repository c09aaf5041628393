import { computed, ref, toValue, type MaybeRefOrGetter } from 'vue'

const STEP = 60

/** Returns the end of a long conversation, and more of it each time the reader comes to its beginning. */
export function useLatest<Message>(messages: MaybeRefOrGetter<Message[]>) {
  const count = ref(STEP)
  return {
    latest: computed(() => toValue(messages).slice(-count.value)),
    showMore: () => {
      if (count.value < toValue(messages).length) count.value += STEP
    },
    startAnew: () => void (count.value = STEP),
  }
}
