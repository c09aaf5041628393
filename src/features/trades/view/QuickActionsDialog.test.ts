import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { deferred } from '@/testing/deferred'
import { fakeService } from '@/testing/fakeService'
import { isBeingClosed } from '../widgets/close/beingClosed'
import QuickActionsDialog from './QuickActionsDialog.vue'

vi.mock('@/shared/steps/notify')

it('stays open when it was closed and opened again before the answer came', async () => {
  const answer = deferred<object>()
  fakeService(() => answer.promise)
  const dialog = mount(QuickActionsDialog, {
    props: { modelValue: true, trade: { id: 7 }, reload: () => Promise.resolve(true) },
    global: {
      plugins: [createPinia()],
      components: { QIcon: { template: '<i />' } },
      stubs: { FormDialog: { emits: ['submit'], template: `<form @submit="$emit('submit')" />` } },
    },
  })
  await dialog.get('form').trigger('submit')
  // The lists of trades offer no second closing meanwhile.
  expect(isBeingClosed({ id: 7 })).toBe(true)
  await dialog.setProps({ modelValue: false })
  await dialog.setProps({ modelValue: true })
  answer.resolve({ success: true })
  await flushPromises()
  expect(dialog.emitted()).toHaveProperty('closed')
  expect(dialog.emitted('update:modelValue')).toBeUndefined()
})
