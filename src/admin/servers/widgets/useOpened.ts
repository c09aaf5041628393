import { ref, shallowRef } from 'vue'

/** One dialog at a time, which keeps to the machine that it was opened for. */
export function useOpened<Name extends string, Machine>() {
  const opened = shallowRef<{ name: Name; manager?: Machine }>()
  const isOpen = ref(false)

  function open(name: Name, manager?: Machine): void {
    opened.value = { name, manager }
    isOpen.value = true
  }

  return { opened, isOpen, open, close: () => (isOpen.value = false), end: () => (opened.value = undefined) }
}
