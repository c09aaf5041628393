import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import EmailClickStatsPage from './EmailClickStatsPage.vue'

vi.mock('@/shared/steps/notify')
vi.mock('quasar', async (original) => ({
  ...(await original<object>()),
  useQuasar: () => ({ screen: { width: 1366, lt: { sm: false } } }),
}))
enableAutoUnmount(afterEach)

const answer = (period: number) => ({ data: { summary: { total: 900, period, period_unique_users: 1 } } })

const stubs = {
  QPage: { template: '<div><slot /></div>' },
  QIcon: true,
  QBtn: true,
  QSpinner: true,
  CampaignTable: true,
  RecentClicks: true,
  AppChart: true,
  QSkeleton: true,
  QTooltip: true,
  RouterLink: true,
}

it('shows only the figures of the newest choice, and names the period that they belong to', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const answers = new Map<number, ReturnType<typeof deferred<unknown>>>()
  fakeService(({ params }) => {
    const held = deferred<unknown>()
    answers.set((params as { days: number }).days, held)
    return held.promise
  })
  const page = mount(EmailClickStatsPage, { global: { stubs } })
  const give = async (days: number, reply: unknown) => {
    answers.get(days)?.resolve(reply)
    await flushPromises()
  }
  const choose = async (label: string) => {
    await page
      .findAll('button')
      .find((button) => button.text() === label)
      ?.trigger('click')
    await flushPromises()
  }
  await flushPromises()
  await give(30, answer(300))
  expect(page.text()).toContain('10.0/day avg')

  await choose('7d')
  await choose('14d')
  await give(14, answer(28))
  await give(7, answer(70))
  expect(page.text()).toMatch(/Last 14 Days.*2\.0\/day avg/)

  await choose('90d')
  expect(page.text()).toContain('Last 14 Days')
  await give(90, new Refusal(500))
  expect(page.text()).toMatch(/may be out of date.*Last 14 Days/)
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'Failed to load email click stats.')
})
