import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import DerivativeInstrumentPicker from './DerivativeInstrumentPicker.vue'
import type { InstrumentOption } from './instruments'

type Search = (text: string) => Promise<InstrumentOption[]>

const slotted = { template: '<div><slot /></div>' }
const SearchSelect = {
  name: 'SearchSelect',
  props: ['search', 'nothing'],
  emits: ['update:modelValue'],
  data: () => ({ options: [] as InstrumentOption[] }),
  async mounted(this: { search: Search; options: InstrumentOption[] }) {
    this.options = await this.search('')
  },
  template: '<div><slot v-for="option in options" name="option" :option /></div>',
}

const row = (script: string, more: object = {}) => ({ id: 1, script, name: `The ${script}`, ...more })

async function open(answer: (query: { q?: string }) => unknown) {
  const sent = fakeService(({ params }) => answer(params as { q?: string }))
  const apiBase = '/admin/upstox-playground'
  const picker = mount(DerivativeInstrumentPicker, {
    props: { label: 'Any', apiBase, modelValue: 'PRESET' },
    global: { stubs: { SearchSelect, QItemLabel: slotted } },
  })
  await flushPromises()
  const select = picker.getComponent({ name: 'SearchSelect' })
  const search = select.props('search') as Search
  const found = async (text: string) => (await search(text)).map(({ value }) => value)
  return { picker, select, sent, found }
}

it('offers suggestions at first, and searches for the text as typed from the second character on', async () => {
  const { sent, found } = await open(({ q }) => ({ derivatives: q ? [row('FOUND')] : [row('USUAL')] }))
  expect(await found('n')).toEqual(['USUAL'])
  expect(await found(' n')).toEqual(['FOUND'])
  expect(await found('')).toEqual(['FOUND'])
  expect(sent.map(({ path, params }) => [path.split('/').at(-1), params])).toEqual([
    ['suggestions', { limit: 5 }],
    ['search', { q: ' n', limit: 30 }],
  ])
})

it('offers the result of the last search for a text too short to search for, or nothing if that search failed', async () => {
  const slow = deferred<unknown>()
  const { found } = await open(({ q }) => {
    if (q === 'down') return new Refusal(500)
    return q === 'old' ? slow.promise : { derivatives: [row(q ?? 'USUAL')] }
  })
  const old = found('old')
  await found('new')
  slow.resolve({ derivatives: [row('old')] })
  await old
  expect(await found('n')).toEqual(['new'])
  await expect(found('down')).rejects.toThrow()
  expect(await found('d')).toEqual([])
})

it('says why there is nothing to choose, and holds an empty text when the choice is cleared', async () => {
  const { picker, select } = await open(() => ({}))
  const nothing = select.props('nothing') as (text: string) => string
  expect(['n', 'none'].map(nothing)).toEqual(['Type to search derivatives', 'No derivatives found for "none"'])
  select.vm.$emit('update:modelValue', null)
  expect(picker.emitted('update:modelValue')).toEqual([['']])
})

it('marks indices, calls and puts, and leaves out a price of 0', async () => {
  const { picker } = await open(() => ({
    derivatives: [row('I', { is_index: true, ltp: 0 }), row('C', { option_direction: 'CE', ltp: '12.5' })],
  }))
  expect(picker.text()).toContain('IDX')
  expect(picker.get('.profit').text()).toBe('CE')
  expect(picker.findAll('code').map((code) => code.text().replace(/\s+/g, ' '))).toEqual(['I', 'C | LTP: 12.5'])
})
