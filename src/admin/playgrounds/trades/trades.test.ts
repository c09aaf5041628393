import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import type { PlaygroundTrade } from '@/types/playground'
import { sortedRows } from '@/ui/columns'
import { tradeColumns } from './tradeColumns'
import TradeManagerPlaygroundPage from './TradeManagerPlaygroundPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})

const slotted = { template: '<div><slot /></div>' }
const chooser = (name: string) => ({ name, props: ['modelValue'], template: '<i />' })
const stubs = {
  QPage: slotted,
  QIcon: true,
  TraderManagerCard: true,
  FieldSet: true,
  BotSelect: chooser('BotSelect'),
  DerivativeInstrumentPicker: chooser('DerivativeInstrumentPicker'),
  DataTable: { props: ['rows'], template: '<ul><li v-for="row in rows">{{ row.id }}</li></ul>' },
  QBtn: { props: ['label', 'disable'], template: '<button :disabled="disable">{{ label }}</button>' },
}

const trade = (id: number, given: Partial<PlaygroundTrade> = {}): PlaygroundTrade => ({
  id,
  is_trade_closed: false,
  derivative_name: 'NIFTY',
  open_ltp: 10,
  close_ltp: null,
  total_pnl: 5,
  has_profit: true,
  created_at: '2026-03-10T06:00:00Z',
  ...given,
})

/** The trades of all bots. Of a single bot, the service below lists only trade 3. */
const ALL = [trade(1), trade(2, { is_trade_closed: true }), trade(3), trade(4)]

const isForOneBot = ({ params }: SentRequest) => isRecord(params) && 'bot_id' in params

/** A request as its verb, the last part of its path and, if it has one, its body. */
function inShort({ verb, path, body }: SentRequest): unknown[] {
  const request = [verb, path.split('/').at(-1)]
  return body ? [...request, body] : request
}

async function open(answer: (request: SentRequest) => unknown = () => undefined) {
  const sent = fakeService((request) => {
    const given = answer(request)
    if (given !== undefined) return given
    if (request.verb !== 'get') return { success: true }
    return { trades: isForOneBot(request) ? [trade(3)] : ALL }
  })
  const page = mount(TradeManagerPlaygroundPage, { global: { stubs } })
  await flushPromises()
  const choose = async (name: string, value: unknown) => {
    page.getComponent({ name }).vm.$emit('update:modelValue', value)
    await flushPromises()
  }
  const button = (label: string) => page.findAll('button').find((one) => one.text() === label)
  const press = async (label: string) => {
    sent.splice(0)
    await button(label)?.trigger('click')
    await flushPromises()
    return sent.map(inShort)
  }
  return { page, sent, choose, button, press, rows: () => page.findAll('li').map((row) => row.text()) }
}

const told = () => vi.mocked(notify).mock.calls.map(([type, text]) => `${type}: ${text}`)
const closing = (trade_id: number) => ['post', 'close-trade', { trade_id }]

it('closes the open trades of all bots, or of the chosen one', async () => {
  const { press, choose } = await open()
  expect(await press('Close All Open')).toEqual([closing(1), closing(3), closing(4), ['get', 'trades']])
  await choose('BotSelect', { id: 9 })
  expect(await press('Close All Open')).toEqual([closing(3), ['get', 'trades']])
  expect(told()).toEqual(['info: Closed 3 open trade(s)', 'info: Closed 1 open trade(s)'])
})

it.each([
  ['are on their way', () => deferred().promise],
  ['could not be loaded', () => new Refusal(500)],
])('neither shows nor closes the former trades while those of a newly chosen bot %s', async (_, answer) => {
  const { choose, button, rows } = await open((request) => (isForOneBot(request) ? answer() : undefined))
  expect(rows()).toHaveLength(4)
  await choose('BotSelect', { id: 9 })
  expect(rows()).toEqual([])
  expect(button('Close All Open')?.attributes()).toHaveProperty('disabled')
})

it('names the trades that were not closed, and tries no further one after a request without an answer', async () => {
  const answers: Record<number, unknown> = { 1: { success: false, error: 'Already closed' } }
  const { press } = await open(({ body }) => {
    const { trade_id } = (body ?? {}) as { trade_id?: number }
    return trade_id === 3 ? new Refusal(504) : answers[trade_id ?? 0]
  })
  expect(await press('Close All Open')).toEqual([closing(1), closing(3), ['get', 'trades']])
  const [notice = ''] = told()
  expect(notice.split('\n')).toEqual([
    'negative: Closed 0 of 3 open trades',
    'Already closed: #1',
    'No answer, so it may be closed all the same: #3',
    'Not tried: #4',
  ])
})

it.each<[string, string, unknown, string, string, boolean]>([
  ['opens', 'Open Trade', { success: true, trade: { id: 8 } }, 'positive: Trade #8 opened', 'Trade Opened', true],
  ['is refused', 'Open Trade', { success: false, error: 'No budget' }, 'negative: No budget', 'Trade Opened', true],
  ['is invalid', 'Open Trade', new Refusal(422, { error: 'Safe mode' }), 'negative: Safe mode', 'Error', true],
  [
    'may be opened',
    'Test Conditions (TM)',
    { success: true, hub_check: { can_open_trade: true } },
    'positive: All conditions pass — trade can be opened',
    'Condition Check',
    false,
  ],
  [
    'may not be opened',
    'Test Conditions (TM)',
    { success: false, hub_check: { can_open_trade: false } },
    'warning: Some conditions failed — see details',
    'Condition Check',
    false,
  ],
  ['has no manager', 'Test Conditions (TM)', new Refusal(422), 'negative: Test failed', 'Error', false],
])('tells when a trade %s', async (_, label, answer, notice, title, reloads) => {
  const { page, choose, press } = await open(({ path }) => (/open-trade|test-trade/.test(path) ? answer : undefined))
  await choose('BotSelect', { id: 9 })
  await choose('DerivativeInstrumentPicker', 'NIFTY')
  const requests = await press(label)
  expect(requests[0]?.[2]).toMatchObject({ bot_id: 9, derivative_script: 'NIFTY' })
  expect(requests).toHaveLength(reloads ? 2 : 1)
  expect(told()).toEqual([notice])
  expect(page.text()).toContain(title)
})

it('loads the trades after an order without an answer, and asks before it sends another', async () => {
  const state: Record<string, unknown> = { opened: new Refusal(504), trades: new Refusal(503) }
  const { page, choose, press } = await open(({ path }) => {
    if (path.endsWith('/open-trade')) return state.opened
    if (path.endsWith('/trades')) return state.trades
    return undefined
  })
  await choose('BotSelect', { id: 9 })
  await choose('DerivativeInstrumentPicker', 'NIFTY')
  expect(await press('Open Trade')).toHaveLength(2)
  expect(page.text()).toContain('this may have been done all the same')
  state.trades = { trades: [] }
  expect(await press('Open Trade')).toEqual([['get', 'trades']])
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  expect(await press('Open Trade')).toEqual([])
  expect(confirmAction).toHaveBeenCalledWith(expect.objectContaining({ title: 'Open another trade?' }))
  state.opened = { success: true, trade: { id: 8 } }
  expect((await press('Open Trade'))[0]).toContain('open-trade')
})

it('drops the instrument with another bot, and deletes only the trades that the question was about', async () => {
  const { sent, choose, press, button } = await open()
  await choose('BotSelect', { id: 9 })
  await choose('DerivativeInstrumentPicker', 'NIFTY')
  const answer = deferred<boolean>()
  vi.mocked(confirmAction).mockReturnValue(answer.promise)
  await press('Cleanup All')
  await choose('BotSelect', { id: 12 })
  expect(button('Open Trade')?.attributes()).toHaveProperty('disabled')
  answer.resolve(true)
  await flushPromises()
  expect(sent.find(({ verb }) => verb === 'delete')?.params).toEqual({ bot_id: 9 })
  expect(told()).toEqual(['positive: Cleanup complete'])
})

it('sorts trades by the time they were opened at, however it is written', () => {
  const rows = [
    trade(1, { created_at: '9:05:07 pm, 3/1/2026' }),
    trade(2, { created_at: '10:00:00 am, 28/12/2025' }),
    trade(3, { created_at: '2026-01-03T06:00:00Z' }),
  ]
  const sorted = sortedRows(rows, tradeColumns, { by: 'created_at', descending: false })
  expect(sorted.map(({ id }) => id)).toEqual([2, 3, 1])
})
