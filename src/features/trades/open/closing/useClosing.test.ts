import { AxiosError } from 'axios'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { shallowRef } from 'vue'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME } from '@/shared/steps/useAction'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { openPositions } from '../positions'
import { useClosing } from './useClosing'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const held = openPositions([{ id: 4 }, { id: 5 }])
const [first] = held
if (!first) throw new Error('No position is open')

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(notify).mockClear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

it.each([
  ['closed', { success: true }, ['positive', 'Trade closed successfully'], false],
  ['refused', { success: false, message: 'Already closed.' }, ['negative', 'Already closed.'], false],
  ['refused without a word', { success: false }, ['negative', 'Failed to close trade'], false],
  ['turned away', new Refusal(422, { message: 'Busy.' }), ['negative', 'Busy.'], true],
  ['turned away without a word', new Refusal(422), ['negative', 'Failed to close trade'], true],
])('tells that a trade was %s', async (_, answer, notice, staysOpen) => {
  const sent = fakeService(() => answer)
  const refresh = vi.fn(() => Promise.resolve(true))
  const { askSingle, closeSingle, singleOpen, closable } = useClosing(() => held, refresh)
  askSingle(first)
  await closeSingle()
  expect(sent[0]?.body).toMatchObject({ method: 'closeSingleTrade', data: { tradeId: 4 } })
  expect(vi.mocked(notify).mock.calls).toEqual([notice])
  expect(singleOpen.value).toEqual(staysOpen)
  expect(closable.value).toEqual(held)
  expect(refresh.mock.calls.length).toBe(1)
})

it.each([
  [{ success: true, message: 'Done.' }, ['positive', 'Done.']],
  [{ result: { closed_count: 3, total_pnl: 1250.5 } }, ['positive', 'Closed 3 trade(s). P&L: ₹1,250.50']],
  [{ success: false }, ['negative', 'Failed to close trades']],
])('the answer %o to closing several trades shows the notice %o', async (answer, notice) => {
  const sent = fakeService(() => answer)
  const { askBulk, closeBulk } = useClosing(
    () => held,
    () => Promise.resolve(true),
  )
  askBulk(held)
  await closeBulk()
  expect(sent[0]?.body).toMatchObject({ method: 'bulkCloseTrades', data: { tradeIds: [4, 5] } })
  expect(vi.mocked(notify).mock.calls).toEqual([notice])
})

it('tells how many of the trades that are still to be closed are live', async () => {
  fakeService(() => new Refusal(504))
  const open = shallowRef(
    openPositions([
      { id: 4, isLive: true },
      { id: 5, isLive: false },
      { id: 6, isLive: true },
    ]),
  )
  const { askBulk, closeBulk, bulkLive } = useClosing(
    () => open.value,
    () => Promise.resolve(true),
  )
  askBulk(open.value)
  expect(bulkLive.value).toBe(2)
  await closeBulk()
  open.value = open.value.filter(({ id }) => id !== 4)
  expect(bulkLive.value).toBe(1)
})

it('lets other trades be closed while the closing of one hangs', async () => {
  const answer = deferred<object>()
  fakeService(() => answer.promise)
  const { askSingle, closeSingle, closable } = useClosing(
    () => held,
    () => Promise.resolve(true),
  )
  askSingle(first)
  const closing = closeSingle()
  expect(closable.value).toEqual(held.slice(1))
  askSingle(first)
  expect(vi.mocked(notify).mock.calls).toEqual([['info', 'This trade is being closed already.']])
  answer.resolve({ success: true })
  await closing
})

it('does not close a trade again that was closed although no answer came', async () => {
  const sent = fakeService(() => {
    throw new AxiosError('Network Error')
  })
  const open = shallowRef(held)
  const refresh = () => {
    open.value = held.slice(1)
    return Promise.resolve(true)
  }
  const { askSingle, closeSingle, isSingleGone, askBulk, closeBulk, bulk, failure } = useClosing(
    () => open.value,
    refresh,
  )
  askBulk(held)
  await closeBulk()
  expect(bulk.value).toEqual([5])
  expect(failure.value?.text).toEqual(UNKNOWN_OUTCOME)

  open.value = held
  askSingle(first)
  expect(isSingleGone.value).toBe(false)
  await closeSingle()
  expect(isSingleGone.value).toBe(true)
  expect(sent).toHaveLength(2)
  expect(notify).not.toHaveBeenCalled()
})

it('leaves out what was closed without an answer, also when a newer load was the one to show it', async () => {
  let answer: unknown = new Refusal(504)
  const sent = fakeService(() => answer)
  const open = shallowRef(openPositions([{ id: 4 }, { id: 5 }, { id: 6 }]))
  const refresh = vi.fn(() => Promise.resolve(true)).mockResolvedValueOnce(false)
  const { askBulk, closeBulk, bulk } = useClosing(() => open.value, refresh)
  askBulk(held)
  await closeBulk()
  open.value = open.value.filter(({ id }) => id !== 4)
  expect(bulk.value).toEqual([5])

  answer = { success: true }
  // Until the outcome is known, a press only looks for it.
  await closeBulk()
  await closeBulk()
  expect(sent.map(({ body }) => body)).toMatchObject([{ data: { tradeIds: [4, 5] } }, { data: { tradeIds: [5] } }])
})
