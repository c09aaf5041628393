import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { fakeService, Refusal } from '@/testing/fakeService'
import AllJourneys from './AllJourneys.vue'
import { useJourneys } from './useJourneys'

vi.mock('quasar', async (load) => ({ ...(await load<object>()), Notify: { create: vi.fn() } }))
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => undefined))

function opened() {
  let fails = false
  const sent = fakeService(() => (fails ? new Refusal(502) : { summary: {}, journeys: { data: [], last_page: 1 } }))
  let journeys: ReturnType<typeof useJourneys> | undefined
  mount(
    defineComponent(() => {
      journeys = useJourneys()
      return () => h('div')
    }),
  )
  if (!journeys) throw new Error('Nothing was set up')
  const breakDown = () => {
    fails = true
  }
  return { ...journeys, sent, breakDown }
}

it('sends only the filters that are set, and begins a new search at the first page', async () => {
  const { sent, search, show } = opened()
  await flushPromises()
  expect(sent.at(-1)?.params).toEqual({ sort: 'last_visit_at', dir: 'desc', per_page: 50, page: 1, days: 30 })
  search.value = '198.18'
  show({ converted: 'false', page: 1 })
  await flushPromises()
  expect(sent.at(-1)?.params).toMatchObject({ search: '198.18', converted: 'false' })
  show({ page: 2 })
  search.value = '203.0'
  show({ page: 3 })
  await flushPromises()
  expect(sent.slice(-2).map(({ params }) => params)).toMatchObject([{ page: 2 }, { search: '203.0', page: 1 }])
})

it.each([
  ['a refresh', {}, [true, true]],
  ['another page', { page: 2 }, [true, false]],
  ['another period', { days: 7 }, [false, false]],
])('when %s fails to load, keeps only the figures that still fit the choice', async (_, change, isShown) => {
  const { overview, journeys, show, breakDown } = opened()
  await flushPromises()
  breakDown()
  show(change)
  await flushPromises()
  expect([overview, overview.data && journeys].map((figures) => Boolean(figures?.data))).toEqual(isShown)
  expect(overview.failed ?? journeys.failed).toBe('Failed to load IP journey stats.')
})

it('leads from a page beyond the last one to the first', async () => {
  const { journeys, choice } = opened()
  await flushPromises()
  const list = mount(AllJourneys, {
    props: { figures: journeys, choice: { ...choice.value, page: 5 }, search: '', isOpening: () => false },
    global: {
      stubs: {
        QInput: true,
        QSelect: true,
        QSkeleton: true,
        QSpinner: true,
        QIcon: true,
        QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
      },
    },
  })
  expect(list.text()).toContain('No IP journeys found')
  await list.get('button').trigger('click')
  expect(list.emitted('show')).toEqual([[{ page: 1 }]])
})
