import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useNewDay } from './useNewDay'

const MINUTE = 60_000
const scope = effectScope()
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

it('lets the screen begin anew at midnight in India and after a sleep, but not under an open dialog', async () => {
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
})
