import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import DerivativeInstrumentPicker from './DerivativeInstrumentPicker.vue'
import type { InstrumentOption } from './instruments'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue())

const QSelect = {
  name: 'QSelect',
  props: ['modelValue', 'options'],
  template: '<div><slot v-for="opt in options" name="option" :opt :item-props="{}" /><slot name="no-option" /></div>',
}
const slotted = { template: '<div><slot /></div>' }
const stubs = { QSelect, QItem: slotted, QItemSection: slotted, QItemLabel: slotted, QSpinner: true }

const row = (script: string, more: object = {}) => ({ id: 1, script, name: `The ${script}`, ...more })

async function open(answer: (query: { q?: string }) => unknown, modelValue = '') {
  const sent = fakeService(({ params }) => answer(params as { q?: string }))
  const apiBase = 'http://localhost:3000/api/v1/admin/some-playground'
  const picker = mount(DerivativeInstrumentPicker, { props: { label: 'Any', apiBase, modelValue }, global: { stubs } })
  await flushPromises()
  const select = picker.getComponent(QSelect)
  const type = async (text: string) => {
    select.vm.$emit('filter', text, (show: () => void) => show())
    await flushPromises()
  }
  const offered = () => (select.props('options') as InstrumentOption[]).map(({ script }) => script)
  return { picker, select, sent, type, offered }
}

it('suggests at first, and searches from the second character on, as typed', async () => {
  const { sent, type, offered } = await open(({ q }) => ({ derivatives: q ? [row('FOUND')] : [row('USUAL')] }))
  await type('n')
  expect(offered()).toEqual(['USUAL'])
  await type(' n')
  expect(offered()).toEqual(['FOUND'])
  await type('')
  expect(offered()).toEqual(['FOUND'])
  expect(sent.map(({ path, params }) => [path.split('/').at(-1), params])).toEqual([
    ['suggestions', { limit: 5 }],
    ['search', { q: ' n', limit: 30 }],
  ])
})

it('keeps the results of what was typed last, whenever they arrive', async () => {
  const slow = deferred<unknown>()
  const { type, offered } = await open(({ q }) => (q === 'old' ? slow.promise : { derivatives: [row(q ?? 'USUAL')] }))
  await type('old')
  await type('new')
  slow.resolve({ derivatives: [row('old')] })
  await flushPromises()
  expect(offered()).toEqual(['new'])
})

it('tells a search that failed from one that found nothing', async () => {
  const { picker, type } = await open(({ q }) => (q === 'down' ? new Refusal(500) : {}))
  expect(picker.text()).toBe('Type to search derivatives')
  await type('none')
  expect(picker.text()).toBe('No derivatives found for "none"')
  await type('down')
  expect(picker.text()).toContain('The search failed')
})

it('shows a script that it does not know as itself, and an emptied field as no choice', async () => {
  const { picker, select } = await open(() => ({ derivatives: [row('A')] }), 'PRESET')
  expect(select.props('modelValue')).toMatchObject({ script: 'PRESET', displayLabel: 'PRESET' })
  select.vm.$emit('update:modelValue', null)
  expect(picker.emitted('update:modelValue')).toEqual([['']])
  await picker.setProps({ modelValue: '' })
  expect(select.props('modelValue')).toBeNull()
})

it('marks indices and directions, and leaves out a price of 0', async () => {
  const { picker } = await open(() => ({
    derivatives: [row('I', { is_index: true, ltp: 0 }), row('C', { option_direction: 'CE', ltp: '12.5' })],
  }))
  expect(picker.text()).toContain('IDX')
  expect(picker.get('.profit').text()).toBe('CE')
  expect(picker.findAll('code').map((code) => code.text().replace(/\s+/g, ' '))).toEqual(['I', 'C | LTP: 12.5'])
})
