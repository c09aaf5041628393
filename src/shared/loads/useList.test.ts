import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { FilterField } from '@/shared/forms/fields'
import { deferred } from '@/testing/deferred'
import { useList, type ListOptions, type ListQuery } from './useList'
import type { PageAnswer } from './usePagedList'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

interface Filters {
  search?: string
  least?: number
  status?: 'on' | 'off'
  userId?: number
  severity?: string
  order?: string
}

const fields: FilterField<Filters>[] = [
  { name: 'search', label: 'Search', wait: 350, address: 'written' },
  {
    name: 'status',
    label: 'Status',
    options: [
      { label: 'On', value: 'on' },
      { label: 'Off', value: 'off' },
    ],
    address: 'followed',
    addressKey: 'state',
  },
  { name: 'userId', label: 'User', options: [], address: 'read', keepsPage: true },
  { name: 'severity', label: 'Severity', options: [], onDemand: true },
  { name: 'order', label: 'Order', options: [], initial: 'id' },
  { name: 'least', label: 'Least', kind: 'number', address: 'written' },
]

type Answer = PageAnswer<{ id: number; name?: string }>
const page = (meta: Answer['meta'] = { last_page: 3, total: 30 }): Answer => ({ data: [{ id: 1 }], meta })

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => vi.useRealTimers())

async function open(
  answer: (query: ListQuery<Filters>) => Answer | Promise<Answer> = () => page(),
  address = '/list',
  options: ListOptions<{ id: number; name?: string }, Filters> = {},
) {
  const asked: object[] = []
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:any(.*)', component: { template: '' } }],
  })
  await router.push(address)
  const create = () =>
    useList(
      async (query: ListQuery<Filters>) => {
        asked.push({ page: query.page, ...query.filters })
        return answer(query)
      },
      { fields, perPage: 10, ...options },
    )
  let list!: ReturnType<typeof create>
  const setup = () => {
    list = create()
    return () => null
  }
  mount({ setup }, { global: { plugins: [router] } })
  await flushPromises()
  return { list, asked, router }
}

it('waits until typing rests, but loads at once after any other choice', async () => {
  const { list, asked } = await open()
  for (const search of ['1', '12', '123']) list.filter({ search })
  vi.advanceTimersByTime(349)
  expect(asked).toHaveLength(1)
  vi.advanceTimersByTime(1)
  list.filter({ search: null })
  list.filter({ search: 'abc' })
  list.filter({ status: 'off' })
  await vi.runAllTimersAsync()
  const typed = { page: 1, search: '123', order: 'id' }
  expect(asked.slice(1)).toStrictEqual([
    typed,
    { page: 1, order: 'id' },
    { page: 1, search: 'abc', status: 'off', order: 'id' },
  ])
})

it('goes to the first page unless a filter keeps the page, and holds back filters that wait for the next load', async () => {
  const { list, asked } = await open()
  const last = async (act: () => unknown) => {
    act()
    await flushPromises()
    return asked.at(-1)
  }
  expect(await last(() => list.show({ page: 3 }))).toEqual({ page: 3, order: 'id' })
  expect(await last(() => list.filter({ userId: 7 }))).toEqual({ page: 3, userId: 7, order: 'id' })
  expect(await last(() => list.filter({ severity: 'error' }))).toEqual({ page: 3, userId: 7, order: 'id' })
  expect(await last(() => list.load({ silent: true }))).toEqual({ page: 3, userId: 7, order: 'id' })
  expect(await last(() => list.load())).toEqual({ page: 3, userId: 7, severity: 'error', order: 'id' })
  expect(await last(() => list.filter({ order: 'name' }))).toMatchObject({ page: 1, order: 'name' })
  expect(await last(() => list.clear())).toEqual({ page: 1, order: 'id' })
})

it.each([
  ['/list?state=on&userId=7&search=abc', { search: 'abc', status: 'on', userId: 7 }],
  ['/list?state=yes&userId=0&status=on', {}],
])('reads its filters from %s', async (address, filters) => {
  const { asked } = await open(undefined, address)
  expect(asked).toEqual([{ page: 1, order: 'id', ...filters }])
})

it('writes to the address and follows it, each field as far as it may', async () => {
  const { list, asked, router } = await open(undefined, '/list?userId=7&other=1')
  list.filter({ search: 'abc' })
  await vi.runAllTimersAsync()
  expect(router.currentRoute.value.query).toEqual({ userId: '7', other: '1', search: 'abc' })
  await router.push('/list?userId=8&state=off&search=abc')
  await flushPromises()
  expect(list.filters).toMatchObject({ search: 'abc', status: 'off', userId: 7 })
  expect(asked).toHaveLength(3)
})

it('ignores a number that cannot be read', async () => {
  const { list, asked, router } = await open()
  list.filter({ least: 50 })
  await vi.runAllTimersAsync()
  expect(asked.at(-1)).toEqual({ page: 1, order: 'id', least: 50 })
  list.filter({ least: NaN })
  await vi.runAllTimersAsync()
  expect(asked.at(-1)).toStrictEqual({ page: 1, order: 'id' })
  expect(router.currentRoute.value.query).toEqual({})
})

it('keeps page, size and order in the address, unless they are the usual ones', async () => {
  const addressed = { sizes: [10, 25], orders: ['id', 'pnl'] }
  const usual = { addressed, sorting: { by: 'id', descending: true } }
  const query = '?page=3&perPage=25&sortBy=pnl&sortOrder=asc'
  const { list, router } = await open(undefined, `/list${query}`, usual)
  expect(list.page).toBe(3)
  expect(list.perPage).toBe(25)
  expect(list.sorting).toEqual({ by: 'pnl', descending: false })
  await list.show({ sorting: usual.sorting })
  await flushPromises()
  expect(router.currentRoute.value.query).toEqual({ perPage: '25' })

  const other = await open(undefined, '/list?page=-2&perPage=20&sortBy=balance', usual)
  expect(other.list.page).toBe(1)
  expect(other.list.perPage).toBe(10)
  expect(other.list.sorting).toEqual(usual.sorting)
})

it('drops what it does not know from an address that names its pages, and follows a new address as a whole', async () => {
  const addressed = { sizes: [10, 25], orders: ['id'] }
  const { list, asked, router } = await open(undefined, '/list?search=abc&other=1&page=2', { addressed })
  expect(router.currentRoute.value.query).toEqual({ search: 'abc', page: '2' })
  await router.push('/list?state=off&page=3')
  await flushPromises()
  expect(list.page).toBe(3)
  expect(list.filters.search).toBeUndefined()
  expect(list.filters.status).toBe('off')
  expect(asked.slice(1)).toEqual([{ page: 3, status: 'off', order: 'id' }])
})

it('tells rows that are no longer wanted from those that are only refreshed', async () => {
  const { list } = await open()
  const during = async (act: () => unknown) => {
    act()
    const isFormer = list.isFormer
    await vi.runAllTimersAsync()
    return [isFormer, list.isFormer]
  }
  expect(await during(() => list.load())).toEqual([false, false])
  expect(await during(() => list.filter({ search: 'abc' }))).toEqual([true, false])
  expect(await during(() => list.show({ page: 2 }))).toEqual([true, false])
  expect(await during(() => list.show({ page: 2 }))).toEqual([false, false])
  expect(await during(() => list.clear())).toEqual([true, false])
  void list.load()
  list.filter({ search: 'abcd' })
  await flushPromises()
  expect(list.loading).toBe(false)
  expect(list.isFormer).toBe(true)
})

it('marks rows as former while those of another address are on their way', async () => {
  let isStuck = false
  const { list, router } = await open(() => (isStuck ? new Promise<Answer>(() => undefined) : page()))
  isStuck = true
  await router.push('/list?state=off')
  await flushPromises()
  expect(list.isFormer).toBe(true)
})

it.each<[string, Answer['meta'], object]>([
  [
    'texts',
    { current_page: '2', last_page: '4', per_page: '25', total: '99' },
    { page: 2, lastPage: 4, perPage: 25, total: 99 },
  ],
  ['a total alone', { total: 31 }, { page: 1, lastPage: 4, perPage: 10, total: 31 }],
  ['the last page alone', { last_page: 4 }, { page: 1, lastPage: 4, perPage: 10, total: undefined }],
  ['nothing', null, { page: 1, lastPage: 1, perPage: 10, total: 1 }],
  [
    'nonsense',
    { current_page: 'x', last_page: 0, per_page: null, total: 0 },
    { page: 1, lastPage: 1, perPage: 10, total: 0 },
  ],
])('reads a paging block of %s', async (_, meta, paging) => {
  const { list } = await open(() => page(meta))
  const { page: shown, lastPage, perPage, total } = list
  expect({ page: shown, lastPage, perPage, total }).toEqual(paging)
})

it('gives no total for rows that are held elsewhere', async () => {
  const { list } = await open(() => ({}), '/list', { rows: ref([{ id: 1 }]) })
  expect(list.rows.length).toBe(1)
  expect(list.total).toBeUndefined()
})

it('goes to the last page when the chosen one has vanished', async () => {
  let last = 3
  const { list, asked } = await open(({ page }) => ({
    data: page > last ? [] : [{ id: page }],
    meta: { last_page: last },
  }))
  await list.show({ page: 3 })
  last = 2
  await list.load()
  expect(list.page).toBe(2)
  expect(list.rows).toEqual([{ id: 2 }])
  expect(asked.map((query) => 'page' in query && query.page)).toEqual([1, 3, 3, 2])
})

it('keeps the former page and its number after a failure, but not rows that the filters no longer want', async () => {
  let fails = false
  const { list } = await open(() => (fails ? Promise.reject(new Error('Network Error')) : page()))
  fails = true
  await list.load({ silent: true })
  expect(list.rows.length).toBe(1)
  expect(list.failed).toBe('An error occurred')
  await list.show({ page: 1 })
  expect(list.rows.length).toBe(1)
  await list.show({ page: 2 })
  expect(list.page).toBe(1)
  expect(list.rows.length).toBe(1)
  list.filter({ status: 'on' })
  await flushPromises()
  expect(list.page).toBe(1)
  expect(list.rows.length).toBe(0)
  expect(list.total).toBeUndefined()
})

it.each<[string, ListOptions<{ id: number }, Filters>]>([
  ['its own', {}],
  ['held elsewhere', { rows: ref([{ id: 1 }]) }],
])(
  'shows no rows of former filters (%s) after a failure, whatever the page, until others have come',
  async (_, held) => {
    let fails = false
    const { list } = await open(() => (fails ? Promise.reject(new Error('Network Error')) : page()), '/list', held)
    const after = async (act: () => unknown) => {
      act()
      await vi.runAllTimersAsync()
      return [list.page, list.rows.length]
    }
    await list.show({ page: 3 })
    fails = true
    expect(await after(() => list.load())).toEqual([3, 1])
    expect(await after(() => list.filter({ userId: 7 }))).toEqual([3, 0])
    fails = false
    expect(await after(() => list.load({ silent: true }))).toEqual([3, 1])
    fails = true
    expect(await after(() => list.show({ page: 2 }))).toEqual([3, 1])
    // This filter waits for the next load, so only that load's failure takes the rows away.
    expect(await after(() => list.filter({ severity: 'error' }))).toEqual([3, 1])
    expect(await after(() => list.load())).toEqual([3, 0])
  },
)

it('tries a failed page again only when asked to, unless another was chosen or the shown one refreshed since', async () => {
  let fails = false
  const { list } = await open(() => (fails ? Promise.reject(new Error('Network Error')) : page()))
  const missPage = async (missed: number) => {
    fails = true
    await list.show({ page: missed })
    fails = false
  }
  await missPage(2)
  expect(list.page).toBe(1)
  await list.retry()
  expect(list.page).toBe(2)

  for (const silent of [true, false]) {
    await missPage(3)
    await list.load({ silent })
    expect(list.page).toBe(2)
    await list.retry()
    expect(list.page).toBe(2)
  }

  await missPage(3)
  fails = true
  list.filter({ status: 'on' })
  await flushPromises()
  fails = false
  await list.retry()
  expect(list.page).toBe(1)
})

it.each<[string, () => Answer | Promise<Answer>]>([
  ['has come', () => page({ current_page: 3, last_page: 3 })],
  ['has failed', () => Promise.reject(new Error('Network Error'))],
])('begins at the first page for a typed text, even if the former page %s only afterwards', async (_, outcome) => {
  const late = deferred<Answer | Promise<Answer>>()
  let isLate = false
  const { list, asked } = await open(async ({ page: current_page }) =>
    isLate ? await late.promise : page({ current_page, last_page: 3 }),
  )
  await list.show({ page: 3 })
  isLate = true
  void list.load()
  list.filter({ search: 'abc' })
  isLate = false
  late.resolve(outcome())
  await vi.runAllTimersAsync()
  expect(asked.at(-1)).toEqual({ page: 1, search: 'abc', order: 'id' })
  expect(list.page).toBe(1)
})

it.each([
  ['former ones', false, true],
  ['those of filters that outlast a visit', true, false],
])('before the first answer, takes rows that are held elsewhere for %s', async (_, keepsRows, isFormer) => {
  const answer = deferred<Answer>()
  const { list } = await open(() => answer.promise, '/list', { rows: ref([{ id: 1 }]), keepsRows })
  expect(list.rows.length).toBe(1)
  expect(list.isFormer).toBe(isFormer)
  answer.resolve({})
  await flushPromises()
  expect(list.isFormer).toBe(false)
})

it('opens a cleared list without filters, though its address still names one', async () => {
  const address = '/list?userId=7'
  history.replaceState({}, '')
  const left = await open(undefined, address)
  left.list.filter({ order: null })
  await flushPromises()
  expect((await open(undefined, address)).asked).toEqual([{ page: 1, userId: 7 }])
  left.list.clear()
  await flushPromises()
  expect((await open(undefined, address)).asked).toEqual([{ page: 1, order: 'id' }])
  history.replaceState(null, '')
})

it.each<[unknown, object[]]>([
  [[null, { id: 1 }], [{ id: 1 }]],
  [{ 1: { id: 1 } }, []],
])('shows only the entries of %j that are rows', async (data, rows) => {
  const { list } = await open(() => ({ ...page(), data }) as Answer)
  expect(list.rows).toEqual(rows)
})

it('replaces a single row', async () => {
  const { list } = await open(() => ({ data: [{ id: 1 }, { id: 2 }] }))
  list.replace({ id: 2, name: 'new' })
  expect(list.rows).toEqual([{ id: 1 }, { id: 2, name: 'new' }])
})
