import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { hold, release } from '@/shared/steps/records'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import CloseTradesDialog from './CloseTradesDialog.vue'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

const TRADES = [
  { id: 1, derivativeName: 'NIFTY 1', totalInvest: 3000, currentPnl: 200, hasProfit: true },
  { id: 2, derivativeName: 'NIFTY 2', totalInvest: 1000, currentPnl: -700, totalPNL: -650, hasProfit: false },
  { id: 3, derivativeName: 'NIFTY 3', totalInvest: 500, currentPnl: 90, hasProfit: true },
]

/** The dialog without its overlay. */
const stubs = {
  FormDialog: {
    props: ['canSave'],
    template: `<form @submit.prevent="canSave && $emit('submit')"><slot /><a @click="$emit('update:modelValue', false)" /></form>`,
  },
}

/** Stand-ins for Quasar's components. The list shows all its rows. */
const components = {
  QVirtualScroll: { props: ['items'], template: '<div><slot v-for="item in items" :item /></div>' },
  QCheckbox: { template: `<input type="checkbox" @click="$emit('update:modelValue')" />` },
  QBtn: { template: '<button />' },
  QIcon: { template: '<i />' },
  QSpinner: { template: '<i />' },
  QSkeleton: { template: '<i />' },
}

async function open(answers: Record<string, unknown> = {}) {
  const sent = fakeService(({ body }) => {
    const method = isRecord(body) ? String(body.method) : ''
    return answers[method] ?? { data: TRADES }
  })
  const dialog = mount(CloseTradesDialog, {
    props: { modelValue: true, beforeCapital: 10_000 },
    global: { plugins: [createPinia()], components, stubs },
  })
  const closings = () =>
    sent.map(({ body }) => body).filter((body) => isRecord(body) && body.method === 'bulkCloseTrades')
  await flushPromises()
  const pick = (text: string) =>
    dialog
      .findAll('label')
      .find((label) => label.text().includes(text))
      ?.get('input')
      .trigger('click')
  const groupsOn = () => dialog.findAll('.groups .on strong').map((title) => title.text())
  return { dialog, closings, pick, groupsOn }
}

it('adds up what is picked, one by one and by group', async () => {
  const { dialog, pick, groupsOn } = await open()
  await pick('NIFTY 1')
  await pick('NIFTY 2')
  expect(groupsOn()).toEqual(['All Loss Trades'])
  const summary = dialog.get('.summary').text()
  for (const amount of ['₹10,000.00', '₹4,000.00', '₹-500.00', '₹5,500.00']) expect(summary).toContain(amount)

  await pick('All Profit Trades')
  expect(groupsOn()).toEqual(['Select All', 'All Profit Trades', 'All Loss Trades'])
  await pick('NIFTY 3')
  expect(groupsOn()).toEqual(['All Loss Trades'])
  await pick('All Loss Trades')
  expect(dialog.text()).toContain('Individual Trades (1 / 3 selected)')
})

it('says of each trade whether it is live, as far as that is known', async () => {
  const modes = [true, false, undefined]
  const data = TRADES.map((trade, index) => ({ ...trade, isLive: modes[index] }))
  const { dialog } = await open({ getOpenTradesPreview: { data } })
  expect(dialog.findAll('.trade .name').map((name) => /LIVE|PAPER/.exec(name.text())?.[0])).toEqual([
    'LIVE',
    'PAPER',
    undefined,
  ])
})

it('closes the picked trades, tells the page and shuts itself', async () => {
  const { dialog, pick, closings } = await open({
    bulkCloseTrades: { success: true, message: 'Closed 2 trade(s)', result: { closed_count: 2 } },
  })
  await dialog.trigger('submit')
  expect(closings()).toEqual([])
  await pick('All Profit Trades')
  await dialog.trigger('submit')
  await flushPromises()
  expect(closings()).toEqual([{ method: 'bulkCloseTrades', data: { tradeIds: [1, 3] } }])
  expect(Object.keys(dialog.emitted())).toEqual(expect.arrayContaining(['closed', 'update:modelValue']))
  expect(notify).toHaveBeenCalledWith('positive', 'Closed 2 trade(s)')
  expect(dialog.text()).toContain('(0 / 3 selected)')
})

it('leaves out what another step is closing, and keeps in place what it closes itself', async () => {
  hold(['trade 2'], { isRunning: true })
  const answer = deferred<object>()
  const { dialog, pick, closings } = await open({ bulkCloseTrades: answer.promise })
  const leftOut = 'One trade is being closed already and is left out here.'
  expect(dialog.text()).toContain(leftOut)
  await pick('Select All')
  await dialog.trigger('submit')
  await flushPromises()
  expect(closings()).toEqual([{ method: 'bulkCloseTrades', data: { tradeIds: [1, 3] } }])
  expect(dialog.text()).toContain(leftOut)
  expect(dialog.text()).toContain('(2 / 2 selected)')
  release(['trade 2'])
  answer.resolve({ success: true, result: { closed_count: 2 } })
  await flushPromises()
  expect(dialog.text()).toContain('(0 / 3 selected)')
})

it.each<[string, unknown, string]>([
  ['a refusal', { success: false, message: 'Broker is offline' }, 'Broker is offline'],
  ['a success without a result', { success: true, message: 'Nothing to close' }, 'Nothing to close'],
  ['a failed request', new Refusal(422), 'Failed to close trades. Please try again.'],
  ['an empty answer', {}, 'Failed to close trades'],
])('stays open with its selection after %s', async (_, bulkCloseTrades, notice) => {
  const { dialog, pick } = await open({ bulkCloseTrades })
  await pick('NIFTY 2')
  await dialog.trigger('submit')
  await flushPromises()
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', notice)
  expect(dialog.emitted()).not.toHaveProperty('closed')
  expect(dialog.text()).toContain('(1 / 3 selected)')
})

it('offers another try when the trades could not be loaded', async () => {
  const answers: Record<string, unknown> = { getOpenTradesPreview: new Refusal(503) }
  const { dialog } = await open(answers)
  expect(dialog.text()).toContain('Failed to load open trades. Please try again.')
  delete answers.getOpenTradesPreview
  await dialog.get('[role=alert] button').trigger('click')
  await flushPromises()
  expect(dialog.text()).toContain('Select all 3 open trades')
})

it('follows what the trades are worth while somebody picks, and says where that fails', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const answers: Record<string, unknown> = {}
  const { dialog, pick } = await open(answers)
  await pick('NIFTY 1')
  const later = async (getOpenTradesPreview: unknown) => {
    answers.getOpenTradesPreview = getOpenTradesPreview
    vi.advanceTimersByTime(5000)
    await flushPromises()
  }
  await later({ data: TRADES.map((trade) => ({ ...trade, currentPnl: -450 })) })
  expect(dialog.get('.summary').text()).toContain('₹-450.00')
  await later(new Refusal(503))
  expect(dialog.text()).toContain('may be out of date')
  expect(dialog.get('.summary').text()).toContain('₹-450.00')
  vi.useRealTimers()
})
