/*
 * Mounts the real `DataTable` with Quasar's parts and the pager replaced by stubs, then checks
 * paging, sorting, opening of rows and the handling of rows that cannot be drawn. The helper
 * `table` does the mounting and returns ways to read the drawn rows and the opened ones. The tests
 * share one `screen` object that decides between table and cards, so it is reset before each test
 * and has to be set before mounting.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { remakeScreen } from '@/shared/forms/keptChoice'
import DataTable from './DataTable.vue'

/**
 * `vi.mock` is moved above the imports, so its factory can use this object only because
 * `vi.hoisted` creates it just as early.
 */
const screen = vi.hoisted(() => ({ lt: { sm: false } }))
vi.mock('quasar', async (load) => ({ ...(await load<object>()), useQuasar: () => ({ screen }) }))

/**
 * The results are strings on purpose: row 12 has "110" and row 10 has "90". Sorted as text, "90"
 * would come out on top, so the tests also prove that numbers are compared.
 */
const rowsOf = (count: number) => Array.from({ length: count }, (_, at) => ({ id: at + 1, pnl: String(at * 10) }))
const columns = [
  { name: 'id', label: 'Trade' },
  { name: 'pnl', label: 'P&L', num: true, sortable: true },
]

/**
 * `props` is spread last, so a test can replace any default, including the 30 rows.
 */
function table(props: object) {
  const opened: unknown[] = []
  const wrapper = mount(DataTable, {
    props: { label: 'Trades', rows: rowsOf(30), columns, onOpen: (row: object) => opened.push(row), ...props },
    slots: { actions: '<button class="action" />' },
    global: {
      mocks: { $q: { screen } },
      stubs: {
        QIcon: true,
        QBtn: true,
        QSelect: { template: '<i />', inheritAttrs: false },
        QSkeleton: true,
        QSpinner: true,
        Pager: { name: 'Pager', template: '<i />' },
      },
    },
  })
  // Reads the first cell of each table row, or the title of each card, so the same check works for
  // both layouts.
  const shown = () => wrapper.findAll('tbody tr, li').map((row) => row.get('td, .title').text())
  return { wrapper, shown, opened }
}

beforeEach(() => (screen.lt.sm = false))

it('pages and sorts its own rows, from the first page on, and stays within the pages that are left', async () => {
  const { wrapper, shown } = table({ perPage: 10, page: 3 })
  expect(shown().at(0)).toBe('21')
  // Twelve rows fill only two pages of ten, so page 3 falls back to page 2, which holds rows 11
  // and 12.
  await wrapper.setProps({ rows: rowsOf(12) })
  expect(shown()).toEqual(['11', '12'])
  await wrapper.get('th button').trigger('click')
  // The table only asks for page 1. The page is a prop here, so the test has to set it itself, as
  // a parent would.
  expect(wrapper.emitted('update:page')?.at(-1)).toEqual([1])
  await wrapper.setProps({ page: 1 })
  expect(shown().slice(0, 2)).toEqual(['12', '11'])
  // With an endless page size all 60 rows form one page, whatever page is asked for.
  await wrapper.setProps({ rows: rowsOf(60), perPage: Infinity, page: 3 })
  expect(shown()).toHaveLength(60)
})

it('keeps the order and page of its own rows when its screen is made anew', async () => {
  const { wrapper } = table({ perPage: 10 })
  await wrapper.get('th button').trigger('click')
  wrapper.getComponent({ name: 'Pager' }).vm.$emit('update:page', 2)
  remakeScreen(() => wrapper.unmount())
  await nextTick()
  // Descending order puts rows 30 to 21 on page 1, so page 2 starts with 20. The next table starts
  // with 1 again: what was kept serves a single mount.
  expect(table({ perPage: 10 }).shown().at(0)).toBe('20')
  expect(table({ perPage: 10 }).shown().at(0)).toBe('1')
})

it("leaves the service's page as it came", async () => {
  const { wrapper, shown } = table({ rows: rowsOf(10).reverse(), perPage: 5, page: 2, lastPage: 4 })
  await wrapper.get('th button').trigger('click')
  // With `lastPage` given, the rows count as one page already cut by the service: all ten appear
  // despite `perPage` 5, and sorting only emits the wish.
  expect(shown()).toEqual(['10', '9', '8', '7', '6', '5', '4', '3', '2', '1'])
  expect(wrapper.emitted('update:sorting')).toEqual([[{ by: 'pnl', descending: true }]])
})

it("sorts the rows of the service's page where the service doesn't", async () => {
  const { wrapper, shown } = table({ rows: rowsOf(3), perPage: 5, page: 2, lastPage: 4, sortsPage: true })
  await wrapper.get('th button').trigger('click')
  expect(shown()).toEqual(['3', '2', '1'])
  // Sorting within the service's page must not send the user back to page 1.
  expect(wrapper.emitted('update:page')).toBeUndefined()
})

it.each([false, true])('opens a row, but not by a control inside it (phone: %s)', async (isPhone) => {
  screen.lt.sm = isPhone
  const { wrapper, opened } = table({})
  const row = wrapper.get('tbody tr, li')
  await row.get('.action').trigger('click')
  expect(opened).toEqual([])
  await row.get('td, dd').trigger('click')
  await row.trigger('keydown', { key: 'Enter' })
  await row.trigger('keydown', { key: ' ' })
  // One click, Enter and the space bar each open the first row once, which makes three.
  expect(opened).toEqual(Array(3).fill(rowsOf(1)[0]))
})

it.each([false, true])('lets nothing in former rows be pressed (phone: %s)', async (isPhone) => {
  screen.lt.sm = isPhone
  const { wrapper } = table({ former: true })
  const rows = () => wrapper.get<HTMLElement>('tbody, ul').element
  expect(rows().inert).toBe(true)
  await wrapper.setProps({ former: false })
  expect(rows().inert).toBe(false)
})

it('draws a long list bit by bit', async () => {
  const { shown } = table({ rows: rowsOf(1000) })
  await nextTick()
  // After one tick only the first 100 of the 1000 rows are drawn.
  expect(shown()).toHaveLength(100)
})

it.each([
  ['a table', false],
  ['cards', true],
])(
  'says in %s which row cannot be shown, keeps the others, and shows it once it has come right',
  async (_, isPhone) => {
    screen.lt.sm = isPhone
    const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined)
    // Throws for rows without a text in `pnl`, which makes rows 2 and 3 fail while drawing.
    const name = (row: object) => ('pnl' in row && typeof row.pnl === 'string' ? row.pnl.toUpperCase() : missing())
    const missing = () => {
      throw new TypeError('No such text')
    }
    const columns = [{ name: 'name', label: 'Name', value: name }]
    const rows = [{ id: 1, pnl: 'one' }, { id: 2 }, { id: 3 }, { id: 4, pnl: 'four' }]
    const { wrapper } = table({ rows, columns })
    await nextTick()
    const shown = () => wrapper.findAll('tbody tr, li').map((row) => row.text())
    expect(shown()).toEqual(['ONE', 'This could not be shown', 'This could not be shown', 'FOUR'])
    // Two rows fail, yet the error is logged only once.
    expect(logged).toHaveBeenCalledOnce()

    // `row` is spread last, so rows 1 and 4 keep their own text and only the failed ones get
    // "now".
    await wrapper.setProps({ rows: rows.map((row) => ({ pnl: 'now', ...row })) })
    await nextTick()
    expect(shown()).toEqual(['ONE', 'NOW', 'NOW', 'FOUR'])
    logged.mockRestore()
  },
)
