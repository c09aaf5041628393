import { afterEach, expect, it, vi } from 'vitest'
import { computed, effectScope, ref, watch } from 'vue'
import { pathCall } from '@/app/pathCall'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useUnsaved } from '@/shared/forms/useUnsaved'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useNewDay } from './useNewDay'

vi.mock('vue-router', () => ({ onBeforeRouteLeave: vi.fn() }))

const MINUTE = 60_000
let scope = effectScope()
afterEach(() => {
  scope.stop()
  scope = effectScope()
  document.body.innerHTML = ''
  vi.useRealTimers()
})

function type(selector: string, text: string): void {
  const field = document.querySelector<HTMLInputElement>(selector)
  if (!field) throw new Error(`No ${selector}`)
  field.focus()
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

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
  vi.setSystemTime(Date.now() - 60 * MINUTE)
  expect(await after(1)).toBe(5)
})

it('waits for a text until it is saved or taken away, for a search only while it is typed', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-16T12:00:00+05:30') })
  document.body.innerHTML = '<input id="note" value="Old" /><input id="search" inputmode="search" />'
  const begun = scope.run(useNewDay)
  /** Lets the device sleep, and tells whether the screen has begun anew this many minutes later. */
  const hasBegun = async (minutes: number) => {
    const before = begun?.value
    vi.setSystemTime(Date.now() + 60 * MINUTE)
    await vi.advanceTimersByTimeAsync(minutes * MINUTE)
    return begun?.value !== before
  }
  type('#search', 'Scalper')
  expect(await hasBegun(0.1)).toBe(true)

  type('#note', 'New')
  document.querySelector<HTMLInputElement>('#note')?.blur()
  expect(await hasBegun(5)).toBe(false)
  const save = () => pathCall('PUT /admin/skill-knowledge/:file', { at: { file: 'a' }, body: { content: 'New' } })
  fakeService(() => new Refusal(422))
  await save().catch(() => undefined)
  expect(await hasBegun(1)).toBe(false)
  fakeService(() => ({}))
  await save()
  expect(await hasBegun(0.1)).toBe(true)

  type('#note', 'Newer')
  expect(await hasBegun(1)).toBe(false)
  type('#note', 'New')
  expect(await hasBegun(0)).toBe(false)
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  expect(begun?.value).toBe(3)
})

it('leaves what was chosen to the screen that begins anew, and to no other', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-16T12:00:00+05:30') })
  const begun = scope.run(useNewDay)
  const open = () => {
    const screen = effectScope()
    const lots = ref(1)
    screen.run(() => useKeptChoice('lots', lots))
    return { screen, lots }
  }
  const first = open()
  first.lots.value = 3
  let second: typeof first | undefined
  scope.run(() =>
    watch(
      () => begun?.value,
      () => {
        first.screen.stop()
        second = open()
      },
    ),
  )
  vi.setSystemTime(Date.now() + 60 * MINUTE)
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(second?.lots.value).toBe(3)
  second?.screen.stop()
  expect(open().lots.value).toBe(1)
})
