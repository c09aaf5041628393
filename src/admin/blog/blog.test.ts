import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { fakeService } from '@/testing/fakeService'
import BlogEditPage from './BlogEditPage.vue'
import { emptyPost } from './posts'

vi.mock('@/shared/steps/notify')

const slot = { template: '<div><slot /></div>' }
const stubs = {
  QPage: slot,
  LoadState: slot,
  Panel: slot,
  QForm: { template: '<form><slot /></form>', methods: { validate: () => Promise.resolve(true) } },
  PageHeader: true,
  DraftNote: true,
  MomentField: true,
  FieldSet: true,
  QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
  QInput: { name: 'QInput', props: ['modelValue'], template: '<i />' },
}

it('saves a post with the text that was written and the status that it has by now', async () => {
  const post = { ...emptyPost(), title: 'Options', content: 'Old', status: 'draft' }
  const sent = fakeService(({ verb }) => (verb === 'get' ? { data: { id: 7, ...post } } : { success: true }))
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:any(.*)', component: slot }] })
  const page = mount(BlogEditPage, { props: { id: '7' }, global: { plugins: [router], stubs } })
  await flushPromises()
  page.getComponent(stubs.QInput).vm.$emit('update:modelValue', 'New')
  post.status = 'published'
  await page.get('button').trigger('click')
  await flushPromises()
  const saved = sent.filter(({ verb }) => verb === 'post').map(({ body }) => body)
  expect(saved).toEqual([{ ...post, content: 'New' }])
})
