import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { fakeService, Refusal } from '@/testing/fakeService'
import CampaignFormPage from './CampaignFormPage.vue'

vi.mock('vue-router', () => ({ useRouter: () => ({ push: vi.fn() }) }))
vi.mock('@/shared/steps/notify')

it('says that the templates could not be loaded, and offers to try again', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  let isDown = true
  fakeService(() => (isDown ? new Refusal(500, {}) : { data: [{ label: 'Offer', value: 'offer' }] }))
  const within = { template: '<div><slot /></div>' }
  const stubs = { QPage: within, QForm: within, PageHeader: true, FieldSet: true, MomentField: true }
  const screen = mount(CampaignFormPage, {
    global: { stubs: { ...stubs, QSelect: true, QBtn: true, QIcon: true, PreviewDialog: true, RecipientPicker: true } },
  })
  await flushPromises()
  expect(screen.get('[role=alert]').text()).toContain('The templates could not be loaded.')

  isDown = false
  await screen.get('[role=alert] a').trigger('click')
  await flushPromises()
  expect(screen.find('[role=alert]').exists()).toBe(false)
})

it('saves no draft while a number has a slip', async () => {
  const sent = fakeService(() => ({ data: [] }))
  const within = { template: '<div><slot /></div>' }
  const stubs = { QPage: within, QForm: within, PageHeader: true, MomentField: true, QSelect: true, QIcon: true }
  const screen = mount(CampaignFormPage, {
    global: {
      stubs: {
        ...stubs,
        FieldSet: { name: 'FieldSet', emits: ['update:modelValue'], template: '<i />' },
        QBtn: { props: ['label'], template: '<button>{{ label }}</button>' },
        PreviewDialog: true,
        RecipientPicker: true,
      },
    },
  })
  await flushPromises()
  const save = screen.findAll('button').find((button) => button.text() === 'Save as Draft')
  const saved = () => sent.filter(({ verb }) => verb === 'post').length
  for (const [value, count] of [
    [NaN, 0],
    [50, 1],
  ]) {
    screen
      .getComponent({ name: 'FieldSet' })
      .vm.$emit('update:modelValue', { name: 'Offer', schedule_type: 'interval', interval_value: value })
    await flushPromises()
    await save?.trigger('click')
    await flushPromises()
    expect(saved()).toBe(count)
  }
})
