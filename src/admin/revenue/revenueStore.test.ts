import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { fakeMethods, fakeService, Refusal } from '@/testing/fakeService'
import { useRevenueStore } from './revenueStore'

const MONTH = {
  month: 1,
  bots: 1,
  bots_added: 0,
  monthly_profit: '5000',
  salary_cost: 0,
  server_cost: 0,
  total_cost: 0,
  balance_after_costs: 0,
  sacrificed_fund: 0,
  pool_draw: 0,
  pool_remaining: 0,
  cumulative_profit: 0,
}
const answer = (monthsToProject = 1) => ({
  inputs: { monthsToProject },
  summary: {},
  fundingMonths: [],
  months: [MONTH],
})

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  setActivePinia(createPinia())
})

it.each([
  ['under "data"', { data: answer() }],
  ['as the whole body', answer()],
])('reads a projection that comes %s, with its figures as numbers', async (_, body) => {
  const sent = fakeService(() => body)
  const store = useRevenueStore()
  await store.fetchProjection({ botCount: 2, months: '' })
  expect(store.result?.months[0]?.monthly_profit).toBe(5000)
  expect(sent[0]).toMatchObject({
    path: '/v1/command',
    body: { method: 'revenueProjection', data: { botCount: 2, months: '' } },
  })
})

it.each([
  ['no inputs', { ...answer(), inputs: undefined }],
  ['no summary', { ...answer(), summary: null }],
  ['no draws', { ...answer(), fundingMonths: undefined }],
  ['half a month', { ...answer(), months: [MONTH, { ...MONTH, pool_draw: undefined }] }],
  ['nothing', {}],
])('treats an answer with %s as a failure, and keeps the former projection', async (_, body) => {
  const store = useRevenueStore()
  fakeService(() => answer())
  await store.fetchProjection()
  fakeService(() => ({ data: body }))
  await expect(store.fetchProjection()).rejects.toThrow('incomplete')
  expect(store.error).toContain('incomplete')
  expect(store.result?.months).toHaveLength(1)
  expect(store.loading).toBe(false)
})

it('holds the reason for a refusal until the next request, and takes only the answer to the newest one', async () => {
  const store = useRevenueStore()
  fakeService(() => new Refusal(422, { message: 'Months must be at least 1.' }))
  await expect(store.fetchProjection()).rejects.toThrow()
  expect(store.error).toBe('Months must be at least 1.')

  const { request, requests } = fakeMethods()
  const first = store.fetchProjection()
  const second = store.fetchProjection()
  expect(store.error).toBeNull()
  await expect.poll(() => requests).toHaveLength(2)
  request(1).answer(answer(24))
  await second
  request(0).answer(answer(12))
  await first
  expect(store.result?.inputs.monthsToProject).toBe(24)
})
