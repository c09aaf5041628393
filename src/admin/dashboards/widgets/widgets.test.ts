import { flushPromises, mount } from '@vue/test-utils'
import { defineComponent, h, ref } from 'vue'
import { createRouter, createMemoryHistory } from 'vue-router'
import { describe, expect, it } from 'vitest'
import LightTable from './LightTable.vue'
import LoadedFigures from './LoadedFigures.vue'
import { liveRangeDates, tradeRangeDates, type DateRangePreset } from './periods'
import { signedWhole } from './phrases'
import { useFigures } from './useFigures'

const stubs = { QIcon: true, QBtn: true, QSkeleton: true, QSpinner: true }

describe('figures of a choice', () => {
  function opened() {
    const choice = ref('today')
    const answers: { choice: string; resolve: (answer: { text: string }) => void; reject: () => void }[] = []
    const screen = mount(
      defineComponent(() => {
        const figures = useFigures(
          choice,
          () =>
            new Promise<{ text: string }>((resolve, reject) =>
              answers.push({ choice: choice.value, resolve, reject: () => reject(new Error('Lost')) }),
            ),
          { report: 'none' },
        )
        return () => [
          h('button', { onClick: () => void figures.load() }),
          h(LoadedFigures, { figures }, () => figures.data?.text),
        ]
      }),
      { global: { stubs } },
    )
    const answer = async (place: number, text?: string) => {
      if (text) answers[place]?.resolve({ text })
      else answers[place]?.reject()
      await flushPromises()
    }
    return { screen, choice, answers, answer }
  }

  it('stay marked as former after another choice, until the newest answer comes', async () => {
    const { screen, choice, answer } = opened()
    await answer(0, 'one')
    choice.value = '7d'
    await flushPromises()
    choice.value = '30d'
    await flushPromises()
    expect(screen.text()).toMatch(/Former figures.*one/)
    await answer(1, 'seven')
    expect(screen.text()).toMatch(/Former figures.*one/)
    await answer(2, 'thirty')
    expect(screen.text()).toBe('thirty')
  })

  it('go when those of another choice fail to load, and stay when a refresh fails', async () => {
    const { screen, choice, answer } = opened()
    await answer(0, 'one')
    await screen.get('button').trigger('click')
    await answer(1)
    expect(screen.text()).toMatch(/may be out of date.*Try again.*one/)
    choice.value = '7d'
    await flushPromises()
    await answer(2)
    expect(screen.text()).not.toContain('one')
    expect(screen.get('[role=alert]').text()).toContain('An error occurred')
  })
})

const atLocalOne = new Date(2026, 2, 1, 1)

it.each<[DateRangePreset | null, string, string, object | null]>([
  ['today', '', '', { from: '2026-03-01', to: '2026-03-01' }],
  ['7d', '', '', { from: '2026-02-23', to: '2026-03-01' }],
  ['90d', '', '', { from: '2025-12-02', to: '2026-03-01' }],
  ['custom', '2026-01-05', '2026-01-09', { from: '2026-01-05', to: '2026-01-09' }],
  ['custom', '2026-01-05', '', null],
  [null, '', '', null],
])('the period %s from "%s" to "%s" has the dates %j', (key, from, to, dates) => {
  expect(tradeRangeDates({ key, from, to }, atLocalOne)).toEqual(dates)
})

it('counts the days of live trades in UTC, where it is still yesterday while India has its night', () => {
  const night = new Date('2026-02-28T19:30:00Z')
  expect(liveRangeDates({ key: 'today', from: '', to: '' }, night)).toEqual({ from: '2026-02-28', to: '2026-02-28' })
})

it('opens a row of a table wherever it is pressed, and by its link with the space bar', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:id', component: stubs }] })
  const table = mount(LightTable<{ id: number; name: string }>, {
    props: {
      label: 'Trades',
      rows: [{ id: 7, name: 'Nifty' }],
      columns: [
        { name: 'id', label: 'Trade' },
        { name: 'name', label: 'Name' },
      ],
      to: ({ id }) => `/${id}`,
      rowName: ({ id }) => `Open trade ${id}`,
    },
    global: { plugins: [router] },
    attachTo: document.body,
  })
  await table.get('td:last-child').trigger('click')
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/7')
  await router.push('/8')
  await table.get('a[aria-label="Open trade 7"]').trigger('keydown', { key: ' ' })
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/7')
  table.unmount()
})

it('shows an amount that rounds to zero as a gain, never as a loss', () => {
  expect([-0.4, -0.5, 0.2].map(signedWhole)).toEqual([
    { value: '+₹0', tone: 'profit' },
    { value: '−₹1', tone: 'loss' },
    { value: '+₹0', tone: 'profit' },
  ])
})
