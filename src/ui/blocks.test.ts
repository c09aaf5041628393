import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import AppChart from './AppChart.vue'
import { sortedRows, type Column } from './columns'
import FieldControl from './FieldControl.vue'
import FilterDayField from './FilterDayField.vue'
import LoadState from './LoadState.vue'
import { renderMarkdown } from './markdown'
import NumberField from './NumberField.vue'
import { fewPages } from './pageStrip'
import SafeMarkdown from './SafeMarkdown.vue'
import SegmentTabs from './SegmentTabs.vue'
import SparklineChart from './SparklineChart.vue'
import SwitchRow from './SwitchRow.vue'
import { tooltipContent } from './chart/chartTooltip'

it.each([
  [{ value: [] }, ''],
  [{ value: [7] }, '2,23 298,23'],
  [{ value: [4, 4] }, '2,48 298,48'],
  [{ value: [-3, -1, -2], width: 24, height: 14 }, '2,12 12,2 22,7'],
  [{ value: [7, 9, 8], width: 24, height: 14 }, '2,12 12,2 22,7'],
])('draws %j as the line %s', (props, points) => {
  expect(mount(SparklineChart, { props }).get('polyline').attributes('points')).toBe(points)
})

it.each([
  [1, 3, [1, 2, 3]],
  [1, 502, [1, 2, 3, 4, 5]],
  [40, 502, [38, 39, 40, 41, 42]],
  [501, 502, [498, 499, 500, 501, 502]],
])('offers few pages around page %i of %i', (page, last, pages) => {
  expect(fewPages(page, last)).toEqual(pages)
})

interface Row {
  name: string
  pnl: string | null
}

it('sorts numbers that came as texts by size, and keeps missing ones last', () => {
  const rows: Row[] = ['100', null, '9', '-20'].map((pnl, at) => ({ name: `Bot ${10 - at}`, pnl }))
  const columns: Column<Row>[] = [
    { name: 'name', label: 'Name' },
    { name: 'pnl', label: 'P&L', num: true },
  ]
  const order = (by: string, descending: boolean) => sortedRows(rows, columns, { by, descending }).map(({ pnl }) => pnl)
  expect(order('pnl', false)).toEqual(['-20', '9', '100', null])
  expect(order('pnl', true)).toEqual(['100', '9', '-20', null])
  expect(order('name', false)).toEqual(['-20', '9', null, '100'])
  expect(rows[0]?.pnl).toBe('100')
})

it.each<[string, InstanceType<typeof LoadState>['$props'], string]>([
  ['reloads with content', { loading: true, empty: false }, 'content'],
  [
    'keeps content after a failed reload',
    { failed: 'Lost.', empty: false },
    'Lost. What you see may be out of date.content',
  ],
  [
    'can be told anew after it',
    { failed: true, empty: false, onRetry: () => 0 },
    'This could not be refreshed. What you see may be out of date. Try againcontent',
  ],
  ['loads at first', { loading: true, empty: true }, ''],
  ['failed at first', { failed: 'Lost', empty: true }, 'Lost'],
  ['has nothing', { empty: true, emptyText: 'No bots' }, 'No bots'],
])('a list that %s', (_, props, text) => {
  const stubs = { QIcon: true, QBtn: true, QSkeleton: true, QSpinner: true }
  expect(mount(LoadState, { props, slots: { default: 'content' }, global: { stubs } }).text()).toBe(text)
})

it('holds no value in an emptied number field', () => {
  const field = mount(NumberField, {
    props: { label: 'Capital', modelValue: 5 },
    global: {
      stubs: { QInput: { name: 'QInput', template: '<i />', emits: ['update:modelValue'] } },
    },
  })
  const input = field.getComponent({ name: 'QInput' })
  for (const typed of ['12.5', '', '0']) input.vm.$emit('update:modelValue', typed)
  expect(field.emitted('update:modelValue')).toEqual([[12.5], [null], [0]])
})

it.each([null, ''])('takes a slip out of a number field that is emptied from outside with %j', async (nothing) => {
  const nativeEl = { value: '50-' }
  const field = mount(NumberField, {
    props: { label: 'Capital', modelValue: NaN },
    global: { stubs: { QInput: { template: '<i />', setup: () => ({ nativeEl }) } } },
  })
  await field.setProps({ modelValue: nothing })
  expect(nativeEl.value).toBe('')
})

it('tells choices of one name apart by their numbers', () => {
  const options = ['My bot', 'My bot', 'Other'].map((label, place) => ({ label, value: place + 7 }))
  const QSelect = { props: ['options'], template: '<i>{{ options.map(({ label }) => label).join() }}</i>' }
  const props = { field: { name: 'botId', label: 'Bot', options }, modelValue: null }
  const control = mount(FieldControl, { props, global: { stubs: { QSelect } } })
  expect(control.text()).toBe('My bot (#7),My bot (#8),Other')
})

it('goes through tabs by keys, past those that are disabled, and round at the ends', async () => {
  const options = [
    { value: 'bots', label: 'Bots' },
    { value: 'logs', label: 'Logs', disable: true },
    { value: 'trades', label: 'Trades' },
  ]
  const tabs = mount(SegmentTabs<string>, {
    attachTo: document.body,
    global: { stubs: { QIcon: true } },
    props: {
      label: 'Sections',
      options,
      panel: 'sections',
      modelValue: 'bots',
      'onUpdate:modelValue': (modelValue: string) => tabs.setProps({ modelValue }),
    },
  })
  const chosen = () => tabs.get('[role=tab][aria-selected=true]')
  const after: string[] = []
  for (const key of ['ArrowRight', 'ArrowRight', 'ArrowLeft', 'Home', 'End']) {
    await chosen().trigger('keydown', { key })
    expect(document.activeElement).toBe(chosen().element)
    after.push(chosen().text())
  }
  expect(after).toEqual(['Trades', 'Bots', 'Trades', 'Bots', 'Trades'])
  tabs.unmount()
})

it('shows Markdown as plain text where it can not be sanitised', () => {
  expect(renderMarkdown('<img src=x onerror=alert(1)>')).toBe('')
})

it('shows names in chart tooltips as text, and amounts in one line', () => {
  const name = '<img src=x onerror=alert(1)>'
  const box = tooltipContent([{ name, seriesId: '0', dataIndex: 0 }], {
    series: [{ name, data: [5] }],
    format: () => '₹5',
  })
  expect(box.querySelector('img')).toBeNull()
  expect(box.textContent).toBe(`${name}● ${name}₹5`)
  expect([...box.querySelectorAll('span')].at(-1)?.style.whiteSpace).toBe('nowrap')
})

it('gives the headings of a text ids by their order and words', () => {
  const ids = (text: string) => {
    const box = document.createElement('div')
    box.innerHTML = renderMarkdown(text, { headingIds: true })
    return [...box.querySelectorAll('h1, h2, h3, h4, h5')].map(({ id }) => id)
  }
  const long = 'word '.repeat(12)
  expect(ids(`Text\n\n# A & B\n## A & B\n### Known *Issues* (2024)\n##### Small\n#### ${long}`)).toEqual([
    'heading-1-a-amp-b',
    'heading-2-a-amp-b',
    'heading-3-known-issues-2024',
    '',
    `heading-4-${'word-'.repeat(10)}`,
  ])
  expect(renderMarkdown('Text\n\n# One')).not.toContain('id=')
})

it('tells when the headings of a text are in the page, each time', async () => {
  const found: (string | undefined)[] = []
  const onDrawn = () => found.push(document.querySelector('h1')?.id)
  const open = () =>
    mount(SafeMarkdown, { props: { text: 'Text\n\n# One', headingIds: true, onDrawn }, attachTo: document.body })
  const first = open()
  await expect.poll(() => found).toEqual(['heading-1-one'])
  await first.setProps({ text: 'Text\n\n# Two' })
  first.unmount()
  open()
  expect(found).toEqual(['heading-1-one', 'heading-1-two', 'heading-1-one'])
})

it('draws a bar whose name the service left out', async () => {
  const categories = [null, 'Swing'] as string[]
  const props = {
    label: 'P&L',
    kind: 'bar',
    horizontal: true,
    categories,
    series: [{ name: 'P&L', data: [1, 2] }],
  } as const
  const ChartCanvas = { name: 'ChartCanvas', props: ['chart'], template: '<i />' }
  const chart = mount(AppChart, { props, global: { stubs: { ChartCanvas, AsyncComponentWrapper: ChartCanvas } } })
  await flushPromises()
  expect(chart.getComponent({ name: 'ChartCanvas' }).props('chart')).toMatchObject({ categories: ['', 'Swing'] })
})

it.each([
  ['turns the switch', '.words', false, [[true]]],
  ['leaves a switch alone that is out of use', '.switch-row > div', true, undefined],
  ['follows a link among them alone', 'a', false, undefined],
])('a press on the words beside a switch %s', async (_, target, disable, told) => {
  const row = mount(SwitchRow, {
    props: { label: 'Beta features', modelValue: false, disable },
    slots: { default: '<a>What are they?</a>' },
    global: { stubs: { QToggle: true } },
  })
  await row.get(target).trigger('click')
  expect(row.emitted('update:modelValue')).toEqual(told)
})

it('takes half a date out of a filter that is left, though Safari keeps it when an empty field is emptied', async () => {
  const filter = mount(FilterDayField, {
    props: { modelValue: '' },
    global: { stubs: { QInput: { template: '<div><input /></div>' } } },
  })
  const { element } = filter.get('input')
  let value = ''
  let isHalf = true
  Object.defineProperty(element, 'validity', { get: () => ({ badInput: isHalf }) })
  Object.defineProperty(element, 'value', {
    set(next: string) {
      if (next !== value) isHalf = false
      value = next
    },
  })
  await filter.get('input').trigger('focusout')
  expect([isHalf, value]).toEqual([false, ''])
  expect(filter.emitted('update:modelValue')).toBeUndefined()
})
