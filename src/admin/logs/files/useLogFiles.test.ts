import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import { remakeScreen } from '@/shared/forms/keptChoice'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { LogLines } from '@/types/logFile'
import { useClearing } from './useClearing'
import { useLogFiles, type LogFiles } from './useLogFiles'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')

let scope: EffectScope
beforeEach(() => {
  scope = effectScope()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})
afterEach(() => scope.stop())

interface Asked {
  method: string
  file: string
  offset: number
  lines: number
}

/**
 * Plays a service with files of so many lines, where each line holds its own number. An answer has at most `most`
 * lines.
 */
function serve(files: Record<string, number>, most = Infinity) {
  /** `meanwhile` runs before an answer is sent, and may return another answer. */
  const state: { files: Record<string, number>; meanwhile?: (asked: Asked) => unknown } = { files }
  const sent = fakeService(async ({ body }) => {
    const asked = body as Asked
    const { method, file, offset, lines } = asked
    const other = await state.meanwhile?.(asked)
    if (other) return other
    if (method === 'adminLogFilesList') {
      const entries = Object.entries(state.files)
      return { data: { files: entries.map(([path, size]) => ({ path, name: path, size, totalLines: size })) } }
    }
    if (method !== 'adminLogFileRead') return { data: { success: true } }
    const totalLines = state.files[file] ?? 0
    const count = Math.max(0, Math.min(lines, most, totalLines - offset))
    return {
      data: {
        lines: Array.from({ length: count }, (_, place) => String(offset + place + 1)),
        offset,
        hasMore: offset + count < totalLines,
        totalLines,
      } satisfies LogLines,
    }
  })
  return { state, reads: () => sent.map(({ body }) => body as Asked).filter(({ file }) => file) }
}

async function open(search = ''): Promise<LogFiles> {
  const logs = scope.run(() => useLogFiles(() => search))
  if (!logs) throw new Error('The scope has ended')
  await flushPromises()
  return logs
}
const ends = ({ window }: LogFiles) => [window.lines[0], window.lines.at(-1)]

it('reads a file once when it is listed, and goes through it by windows', async () => {
  const { reads } = serve({ empty: 0, app: 1_000_000, other: 3 })
  const logs = await open('other')
  expect(logs.files.map(({ path }) => path)).toEqual(['app', 'other'])
  expect(reads()).toMatchObject([{ file: 'other', offset: 0, lines: 500 }])

  await logs.show('app')
  await logs.read('end')
  expect(ends(logs)).toEqual(['999501', '1000000'])
  await logs.resize(20)
  expect([logs.size, ...ends(logs)]).toEqual([50, '999501', '999550'])
})

it.each([
  ['grows', 1_200, Infinity],
  ['comes in small pieces', 1_000, 150],
])('reads the last lines of a file that %s', async (_, total, most) => {
  const { state } = serve({ app: 1_000 }, most)
  const logs = await open()
  state.files = { app: total }
  await logs.read('end')
  expect(ends(logs)).toEqual([String(total - 499), String(total)])
  expect(logs.current?.totalLines).toBe(total)
})

it('reads on in large steps where the service counts no lines', async () => {
  const { state, reads } = serve({ app: 900 })
  const logs = await open()
  await logs.resize(50)
  state.meanwhile = ({ method, offset, lines: most }) => {
    if (method !== 'adminLogFileRead') return undefined
    const count = Math.min(most, 900 - offset)
    const lines = Array.from({ length: count }, (_, place) => String(offset + place + 1))
    return { data: { lines, offset, hasMore: offset + most < 900 } }
  }
  logs.files = logs.files.map((file) => ({ ...file, totalLines: undefined }))
  const before = reads().length
  await logs.read('end')
  expect(ends(logs)).toEqual(['851', '900'])
  expect(reads().length - before).toBe(2)
})

it('shows the end of a file that has become shorter than the place asked for', async () => {
  const { state } = serve({ app: 5_000 })
  const logs = await open()
  state.files = { app: 600 }
  await logs.read(4_000)
  expect(ends(logs)).toEqual(['101', '600'])
})

it('shows the lines of the file chosen last, whichever answer comes first', async () => {
  const { state } = serve({ slow: 5, quick: 2 })
  const logs = await open('quick')
  const { promise, resolve } = deferred<undefined>()
  state.meanwhile = ({ file }) => (file === 'slow' ? promise : undefined)
  void logs.show('slow')
  await logs.show('quick')
  resolve(undefined)
  await flushPromises()
  expect(logs.current?.path).toBe('quick')
  expect(ends(logs)).toEqual(['1', '2'])
})

it('says that lines could not be read, and tries the same place again', async () => {
  const { state } = serve({ app: 2_000 })
  const logs = await open()
  state.meanwhile = () => new Refusal(500, { message: 'Disk error' })
  await logs.read(500)
  expect(logs.unread).toBe('Disk error')
  expect(logs.window.lines.length).toBe(0)
  state.meanwhile = undefined
  await logs.retry()
  expect([logs.unread, ...ends(logs)]).toEqual([null, '501', '1000'])
})

it('clears the file that the question named, even if another is shown by then', async () => {
  const { state, reads } = serve({ one: 1, two: 2 })
  const logs = await open()
  const clearing = scope.run(() => useClearing(logs))
  const answer = deferred<boolean>()
  vi.mocked(confirmAction).mockReturnValue(answer.promise)
  void clearing?.one.run({ id: 'one', name: 'one' })
  await logs.show('two')
  state.meanwhile = ({ method }) => {
    if (method === 'adminLogFileClear') state.files = { two: 2 }
  }
  answer.resolve(true)
  await flushPromises()
  expect(reads().filter(({ method }) => method === 'adminLogFileClear')).toMatchObject([{ file: 'one' }])
  expect(logs.open.map(({ path }) => path)).toEqual(['two'])
  expect(logs.current?.path).toBe('two')

  state.meanwhile = () => ({ data: { success: false, error: 'In use' } })
  await clearing?.all.run()
  expect(notify).toHaveBeenLastCalledWith('negative', 'In use')
  expect(logs.current?.path).toBe('two')
})

it('keeps the chosen file when the screen is made anew, whatever the address searches for', async () => {
  serve({ one: 1, two: 2 })
  const logs = await open('two')
  await logs.show('one')
  remakeScreen(() => scope.stop())
  scope = effectScope()
  const { current, open: tabs } = await open('two')
  expect(current?.path).toBe('one')
  expect(tabs.length).toBe(2)
})
