import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import { deferred } from '@/testing/deferred'
import { showPage } from '@/testing/showPage'
import { oldestData, tellDataAge } from './dataAge'
import { usePolling } from './usePolling'

const scope = effectScope()
beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  showPage('visible')
  vi.useRealTimers()
})

it('never runs a task twice at once, goes on after a failure and stops when told', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers = [deferred<void>(), deferred<void>()]
  const task = vi.fn(() => answers[task.mock.calls.length - 1]?.promise ?? Promise.resolve())
  let done = false
  const { active } = usePolling(task, { every: 1000, until: () => done })
  await vi.advanceTimersByTimeAsync(3500)
  expect(task).toHaveBeenCalledTimes(1)
  answers[0]?.reject(new Error('lost'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(task).toHaveBeenCalledTimes(2)
  done = true
  answers[1]?.resolve()
  await vi.advanceTimersByTimeAsync(3000)
  expect(task).toHaveBeenCalledTimes(2)
  expect(active.value).toBe(false)
})

it('rests while nobody sees the page and then catches up at once, unless it is told to go on unseen', async () => {
  const seen = vi.fn()
  const unseen = vi.fn()
  const stopped = vi.fn()
  const counts = () => [seen, unseen, stopped].map((task) => task.mock.calls.length)
  scope.run(() => {
    usePolling(seen, { every: 1000 })
    usePolling(unseen, { every: 1000, unseen: true })
    usePolling(stopped, { every: 1000 }).stop()
  })
  await vi.advanceTimersByTimeAsync(2500)
  expect(counts()).toEqual([2, 2, 0])
  showPage('hidden')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(counts()).toEqual([2, 12, 0])
  showPage('visible')
  expect(counts()).toEqual([3, 12, 0])
  await vi.advanceTimersByTimeAsync(1000)
  expect(counts()).toEqual([4, 13, 0])
  scope.stop()
  await vi.advanceTimersByTimeAsync(5000)
  showPage('hidden')
  showPage('visible')
  expect(counts()).toEqual([4, 13, 0])
})

it('does not call figures late because polling rested, until they have had time to catch up', async () => {
  const updatedAt = ref(Date.now())
  const isLate = () => Date.now() >= (oldestData.value?.lateAt ?? Infinity)
  effectScope().run(() => tellDataAge(() => ({ updatedAt: updatedAt.value, lateAt: updatedAt.value + 20_000 })))
  showPage('hidden')
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(isLate()).toBe(false)
  showPage('visible')
  expect(isLate()).toBe(false)
  await vi.advanceTimersByTimeAsync(15_000)
  expect(isLate()).toBe(true)

  // The figures were late before the page was left.
  showPage('hidden')
  showPage('visible')
  expect(isLate()).toBe(true)
  updatedAt.value = Date.now()
  expect(isLate()).toBe(false)
})
