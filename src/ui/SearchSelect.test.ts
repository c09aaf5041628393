import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { SearchOption } from '@/shared/forms/fields'
import { deferred } from '@/testing/deferred'
import SearchSelect from './SearchSelect.vue'
import { marksOf } from './searchOptions'

/** The tests use the kit's real control, since what it writes into the field matters as much as the choice. */
const { Quasar, ...kit } = await vi.importActual<typeof import('quasar')>('quasar/dist/quasar.client.js')
const { QSelect, QItem, QItemSection, QItemLabel, QIcon, QChip, QBtn, QSpinner } = kit
const components = { QSelect, QItem, QItemSection, QItemLabel, QIcon, QChip, QBtn, QSpinner }

enableAutoUnmount(afterEach)
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue())

const people: SearchOption<number>[] = [
  { value: 1, label: 'Meera', caption: 'meera@a.example' },
  { value: 2, label: 'Sana', caption: 'sana@a.example' },
  { value: 3, label: 'Sana', caption: 'sana@b.example' },
]

function open(props: object) {
  const field = mount(SearchSelect, {
    props: {
      label: 'User',
      modelValue: null,
      'onUpdate:modelValue': (modelValue: unknown) => field.setProps({ modelValue }),
      ...props,
    },
    global: { plugins: [[Quasar, {}]], components },
    attachTo: document.body,
  })
  const input = field.get<HTMLInputElement>('input')
  return {
    field,
    input,
    chosen: () => field.props('modelValue') as unknown,
    type: async (text: string) => {
      input.element.focus()
      await input.setValue(text)
      await flushPromises()
    },
    press: async (key: string, keyCode: number) => {
      await input.trigger('keydown', { key, keyCode })
      await flushPromises()
    },
    offered: () => [...document.querySelectorAll('[role=option]')].map((option) => option.textContent),
    list: () => document.querySelector('.q-menu')?.textContent?.trim(),
  }
}

it.each([
  ['a form takes its choice away with the first change', {}, 1, 'Meer', null],
  ['a form takes it away when emptied', {}, 1, '', null],
  ['a filter keeps its choice', { filter: true }, 1, 'Sana', 1],
  ['a filter lets it go when emptied', { filter: true }, 1, '', null],
  ['several choices stay', { multiple: true }, [1], 'Sana', [1]],
])('%s', async (_, props, modelValue, text, left) => {
  const { type, chosen } = open({ options: people, modelValue, ...props })
  await type(text)
  expect(chosen()).toEqual(left)
})

it('picks what is highlighted, which stands in the field only then', async () => {
  const { input, type, press, chosen, offered } = open({ options: people })
  await type('')
  await press('End', 35)
  expect(input.element.value).toBe('')
  expect(input.attributes('aria-activedescendant')).toEqual(expect.stringMatching(/_2$/))
  await type('sana')
  expect(offered()).toEqual(['Sanasana@a.example', 'Sanasana@b.example'])
  await press('ArrowDown', 40)
  await press('ArrowDown', 40)
  expect(input.element.value).toBe('sana')
  expect(chosen()).toBe(null)
  await press('Enter', 13)
  expect(input.element.value).toBe('Sana (sana@b.example)')
  expect(chosen()).toBe(3)
})

it.each([
  ['takes the one match', {}, 'meer', 1],
  ['takes none of two matches', {}, 'sana', null],
  ['chooses nobody without a text', { options: people.slice(0, 1) }, '', null],
  ['adds the one match to several choices', { multiple: true, modelValue: [2] }, 'meer', [2, 1]],
  ['keeps the one match among several choices', { multiple: true, modelValue: [1] }, 'meer', [1]],
])('Enter %s', async (_, props, text, picked) => {
  const { type, press, chosen } = open({ options: people, ...props })
  await type('')
  await type(text)
  await press('Enter', 13)
  expect(chosen()).toEqual(picked)
})

it('tells options of one name apart by their address, and by their number where that is not enough', () => {
  const bots = [7, 8].map((value) => ({ value, label: 'Trend', caption: 'Meera' }))
  const files = ['a/x.log', 'b/x.log'].map((value) => ({ value, label: 'x.log' }))
  expect([...marksOf([...people, ...bots, ...files])]).toEqual([
    [2, 'sana@a.example'],
    [3, 'sana@b.example'],
    [7, 'Meera · #7'],
    [8, 'Meera · #8'],
    ['a/x.log', 'a/x.log'],
    ['b/x.log', 'b/x.log'],
  ])
})

it('names who is chosen, or tells the number of one whom nobody knows', async () => {
  const search = vi.fn((_: string, chosen: unknown) => Promise.resolve(people.filter(({ value }) => value === chosen)))
  const { field, input } = open({ search, modelValue: 1 })
  await flushPromises()
  expect(input.element.value).toBe('Meera (meera@a.example)')
  await field.setProps({ modelValue: 2 })
  await flushPromises()
  expect(input.element.value).toBe('Sana (sana@a.example)')
  await field.setProps({ modelValue: 99 })
  await flushPromises()
  expect(input.element.value).toBe('#99')
})

it('offers what fits the newest text alone, whenever older answers arrive', async () => {
  const slow = deferred<SearchOption[]>()
  const signals: AbortSignal[] = []
  const search = (text: string, _: unknown, signal: AbortSignal) => {
    signals.push(signal)
    return text === 'me' ? slow.promise : Promise.resolve(people.slice(1))
  }
  const { type, press, offered, list } = open({ search, rest: 0 })
  await type('me')
  await expect.poll(() => list()).toBe('Searching...')
  await press('Enter', 13)
  expect(list()).toBe('Searching...')
  await type('sana')
  await expect.poll(() => offered()).toHaveLength(2)
  slow.resolve(people.slice(0, 1))
  await flushPromises()
  expect(offered()).toEqual(['Sanasana@a.example', 'Sanasana@b.example'])
  expect(signals.map(({ aborted }) => aborted)).toEqual([...signals.slice(1).map(() => true), false])
})

it('says that a search failed, and tries again', async () => {
  let isDown = true
  const search = () => (isDown ? Promise.reject(new Error('Lost')) : Promise.resolve([]))
  const { type, list } = open({ label: undefined, 'aria-label': 'Select Users', search, rest: 0 })
  await type('me')
  await expect.poll(() => list()).toContain('The search failed.')
  expect(console.error).toHaveBeenCalledWith('Failed to search "Select Users":', expect.anything())
  isDown = false
  document.querySelector<HTMLElement>('.q-menu button')?.click()
  await expect.poll(() => list()).toBe('Nothing found')
})
