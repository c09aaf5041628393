import { afterEach, expect, it, vi } from 'vitest'
import { computed, effectScope, ref } from 'vue'
import { useUnsaved } from '@/shared/useUnsaved'
import { useNewDay } from './useNewDay'

vi.mock('vue-router', () => ({ onBeforeRouteLeave: vi.fn() }))

const MINUTE = 60_000
const scope = effectScope()
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it('lets the screen begin anew at midnight in India and after a sleep, but not under an open dialog or unsaved text', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-16T23:58:00+05:30') })
  const begun = scope.run(useNewDay)
  const after = async (minutes: number) => {
    await vi.advanceTimersByTimeAsync(minutes * MINUTE)
    return begun?.value
  }
  expect(await after(1)).toBe(0)
  expect(await after(2)).toBe(1)
  expect(await after(10)).toBe(1)

  document.body.innerHTML = '<div class="q-dialog"></div>'
  vi.setSystemTime(Date.now() + 60 * MINUTE)
  expect(await after(1)).toBe(1)
  document.body.innerHTML = ''
  expect(await after(1)).toBe(2)

  const isWritten = ref(true)
  const form = effectScope()
  form.run(() => useUnsaved(computed(() => isWritten.value)))
  vi.setSystemTime(Date.now() + 60 * MINUTE)
  expect(await after(1)).toBe(2)
  isWritten.value = false
  expect(await after(1)).toBe(3)
  isWritten.value = true
  vi.setSystemTime(Date.now() + 60 * MINUTE)
  expect(await after(1)).toBe(3)
  form.stop()
  expect(await after(1)).toBe(4)
})
