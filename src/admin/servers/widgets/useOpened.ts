import { nextTick, ref, shallowRef } from 'vue'

/** Shows one dialog at a time, which keeps to the machine that it was opened for. */
export function useOpened<Name extends string, Machine>() {
  const opened = shallowRef<{ name: Name; machine?: Machine }>()
  const isOpen = ref(false)

  /** Removes a dialog that is still fading out first: otherwise its fields would be taken over for the next machine. */
  async function open(name: Name, machine?: Machine): Promise<void> {
    opened.value = undefined
    await nextTick()
    opened.value = { name, machine }
    isOpen.value = true
  }

  return { opened, isOpen, open, close: () => (isOpen.value = false), end: () => (opened.value = undefined) }
}
