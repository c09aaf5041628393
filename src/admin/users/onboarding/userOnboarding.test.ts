import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import type { List } from '@/shared/loads/useList'
import { isRecord } from '@/shared/answers/rows'
import { fakeService, Refusal } from '@/testing/fakeService'
import ProgressStep from './ProgressStep.vue'
import UserOnboardingProgressPage from './UserOnboardingProgressPage.vue'
import UserProgressDialog from './UserProgressDialog.vue'

vi.mock('@/shared/steps/notify')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

const PEOPLE = [1, 2].map((id) => ({ id, user_id: id, user_name: `User ${id}` }))
const progressOf = (user_id: unknown, status = 'pending') => ({
  data: { user_id, progress: [{ id: 1, status, step: { key: 'first', name: 'First' } }] },
})

/** The list is drawn without its look, and a dialog in its place in the page. */
const stubs = {
  ListScreen: {
    props: ['list'],
    template: '<div><slot v-for="row in list.rows" name="actions" :row="row" /></div>',
  },
  IconButton: { template: '<button />' },
  QDialog: { props: ['modelValue'], template: '<section v-if="modelValue"><slot /></section>' },
  QBtn: { props: ['label'], template: '<a>{{ label }}</a>' },
  QIcon: true,
}

async function open(getUserProgress: (userId: unknown) => unknown) {
  const state = { isDown: false }
  const sent = fakeService(({ body }) => {
    const { method, data } = isRecord(body) ? body : {}
    if (method === 'getUsersProgressList' && state.isDown) return new Refusal(503)
    if (method === 'getUsersProgressList') return { data: { data: PEOPLE, total: 90 } }
    if (method === 'getUserProgress') return getUserProgress(isRecord(data) && data.user_id)
    return method === 'resetUserStep' ? new Refusal(500) : { data: {} }
  })
  const page = mount(UserOnboardingProgressPage, { global: { plugins: [createPinia()], stubs } })
  await flushPromises()
  const view = async (place: number) => {
    await page.findAll('button')[place]?.trigger('click')
    await flushPromises()
  }
  const asked = () =>
    sent.flatMap(({ body }) => (isRecord(body) && body.method === 'getUsersProgressList' ? [body.data] : []))
  return { page, view, asked, state }
}

it("never opens one user's progress for another", async () => {
  const { page, view } = await open((userId) => (userId === 1 ? progressOf(1) : new Refusal(500)))
  await view(0)
  expect(page.getComponent(UserProgressDialog).props('shown').user_id).toBe(1)
  page.getComponent(UserProgressDialog).vm.$emit('update:modelValue', false)
  await view(1)
  expect(page.getComponent(UserProgressDialog).props('modelValue')).toBe(false)
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'Failed to load user progress')
})

it('shows a step anew once it has been skipped, and leaves it when it could not be reset', async () => {
  const answers = [progressOf(1, 'initiated'), progressOf(1, 'skipped')]
  const { page, view } = await open(() => answers.shift())
  await view(0)
  const step = () => page.getComponent(ProgressStep)
  const offered = () =>
    step()
      .findAll('a')
      .map((button) => button.text())
  expect(offered()).toEqual(['Skip', 'Reset'])
  await step().get('a').trigger('click')
  await flushPromises()
  expect(offered()).toEqual(['Reset'])
  await step().get('a').trigger('click')
  await flushPromises()
  expect(offered()).toEqual(['Reset'])
  expect(vi.mocked(notify).mock.calls.map(([, text]) => text)).toEqual([
    'Step skipped successfully',
    'Failed to reset step',
  ])
})

it('keeps its page for another status, sends one that was cleared, and offers nobody of another', async () => {
  const { page, asked, state } = await open(() => ({}))
  const list: List<object, { status?: string }> = page.getComponent(stubs.ListScreen).props('list')
  await list.show({ page: 3 })
  list.filter({ status: 'skipped' })
  list.filter({ status: null })
  await flushPromises()
  expect(asked()).toMatchObject([
    { page: 1, per_page: 20 },
    { page: 3, status: null },
    { page: 3, status: 'skipped' },
    { page: 3, status: null, step_key: null },
  ])
  state.isDown = true
  await list.load()
  expect(page.findAll('button')).toHaveLength(2)
  list.filter({ status: 'skipped' })
  await flushPromises()
  expect(page.findAll('button')).toHaveLength(0)
})
