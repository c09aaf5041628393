import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal } from '@/testing/fakeService'
import { APPROVE, REJECT, toPlanRequest, type Decision } from './planRequest'
import PlanRequestCard from './PlanRequestCard.vue'
import PlanUpgradeRequestsPage from './PlanUpgradeRequestsPage.vue'
import ReviewDialog from './ReviewDialog.vue'

vi.mock('@/shared/steps/notify')
vi.mock('vue-router', () => ({}))
beforeEach(() => {
  vi.mocked(notify).mockReset()
  vi.spyOn(console, 'error').mockReturnValue()
})

it('reads names in both forms of the service, and fills in what is missing', () => {
  const nested = { user: { id: 7, name: 'Asha' }, current_plan: { name: 'Free' }, requested_plan: { name: 'Pro' } }
  const flat = { user_id: 7, user_name: 'Asha', current_plan_name: 'Free', requested_plan_name: 'Pro' }
  for (const row of [nested, flat])
    expect(toPlanRequest(row)).toMatchObject({ userId: 7, userName: 'Asha', currentPlan: 'Free', requestedPlan: 'Pro' })
  expect(toPlanRequest({})).toMatchObject({ id: 0, userId: 0, requestedPlan: 'Unknown', status: 'pending' })
})

/** Opens the page on a list of so many `pages`. Each page has one request of its own, and those of `others` as well. */
async function open(pages: number, others: number[] = []) {
  let total = pages
  const decisions: unknown[] = []
  const answers = {
    decide(): unknown {
      total -= 1
      return { success: true }
    },
    held: Promise.resolve(),
  }
  const asked: unknown[] = []
  fakeService(async ({ body }) => {
    const { method, data, ...place } = body as { method: string; page: number; data?: unknown }
    if (method !== 'listPlanUpgradeRequests') {
      decisions.push(data)
      return answers.decide()
    }
    asked.push(place)
    await answers.held
    const rows = place.page <= total ? [place.page, ...others].map((id) => ({ id, status: 'pending' })) : []
    return { data: rows, meta: { current_page: place.page, last_page: total, per_page: 1, total } }
  })
  const ListRows = { name: 'ListRows', props: ['list'], template: '<div><slot name="rows" :rows="list.rows" /></div>' }
  const page = mount(PlanUpgradeRequestsPage, {
    shallow: true,
    global: {
      stubs: {
        ListRows,
        FaultGuard: { template: '<div><slot /></div>' },
        QSelect: true,
        QIcon: true,
        QPage: { template: '<div><slot /></div>' },
        PageHeader: { template: '<i><slot /></i>' },
      },
    },
  })
  await flushPromises()
  const list = page.getComponent(ListRows).props('list')
  const shown = () => page.findAllComponents(PlanRequestCard).map((card) => card.props('request').id)
  async function approve(note: string) {
    page.getComponent(PlanRequestCard).vm.$emit('review', APPROVE)
    await flushPromises()
    page.getComponent(ReviewDialog).vm.$emit('decide', note)
    await flushPromises()
  }
  return { page, list, shown, approve, asked, decisions, answers }
}

it('goes back a page once the only request on the last page is decided', async () => {
  const { list, shown, approve, decisions } = await open(2)
  await list.show({ page: 2 })
  expect(shown()).toEqual([2])
  await approve('')
  expect(decisions).toEqual([{ id: 2 }])
  expect(list.page).toBe(1)
  expect(shown()).toEqual([1])
  expect(notify).toHaveBeenLastCalledWith('positive', 'Plan upgrade request approved and user upgraded')
})

it('lets the next request be reviewed while the list still loads without the last one', async () => {
  const { page, approve, answers } = await open(1, [8])
  const { promise, resolve } = deferred<void>()
  answers.held = promise
  await approve('')
  const review = page.getComponent(ReviewDialog)
  expect(review.props('busy')).toBe(true)
  page.findAllComponents(PlanRequestCard)[1]?.vm.$emit('review', APPROVE)
  await flushPromises()
  expect(review.props('request').id).toBe(8)
  expect(review.props('busy')).toBe(false)
  resolve()
  await flushPromises()
})

it('sends no status to list the requests of every status', async () => {
  const { list, asked } = await open(1)
  list.filter({ status: 'all' })
  await flushPromises()
  expect(asked).toEqual([
    { per_page: 10, page: 1, status: 'pending' },
    { per_page: 1, page: 1 },
  ])
})

it('keeps the review open after a refusal, and loads the list, since a colleague may have decided the request', async () => {
  const { page, approve, answers, asked, decisions } = await open(1)
  const isOpen = () => page.getComponent(ReviewDialog).props('modelValue')
  answers.decide = () => new Refusal(422, { message: 'Already approved' })
  await approve('  ')
  expect(isOpen()).toBe(true)
  expect(asked.length).toBe(2)
  expect(decisions).toEqual([{ id: 1, admin_note: '  ' }])
  expect(notify).toHaveBeenLastCalledWith('negative', 'Already approved')
  answers.decide = () => new Refusal(504)
  await approve('')
  expect(isOpen()).toBe(false)
  expect(asked.length).toBe(3)
})

it('brings a note back for the same request and decision until it has been sent', async () => {
  keepDraftsOf('15')
  const review = async (decision: Decision) => {
    const { page } = await open(1)
    page.getComponent(PlanRequestCard).vm.$emit('review', decision)
    await flushPromises()
    return { page, note: page.getComponent(ReviewDialog).props('draft').form }
  }
  const first = await review(REJECT)
  first.note.value.note = 'No payment has arrived'
  await flushPromises()
  // The end of a session closes the page like this.
  first.page.unmount()
  expect((await review(APPROVE)).note.value.note).toBe('')
  const again = await review(REJECT)
  expect(again.note.value.note).toBe('No payment has arrived')
  again.page.getComponent(ReviewDialog).vm.$emit('decide', again.note.value.note)
  await flushPromises()
  expect((await review(REJECT)).note.value.note).toBe('')
})
