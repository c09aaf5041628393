import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { showPage } from '@/testing/showPage'
import { authorise } from './authorise'

vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))

it('loads the accounts anew when a step back from the broker brings back the page as it was left', async () => {
  vi.mocked(confirmAction).mockResolvedValue(true)
  const assign = vi.spyOn(window.location, 'assign').mockReturnValue()
  const reload = vi.fn()
  void authorise({ id: 7, name: 'Mine', validateUrl: 'https://broker.example/allow' }, reload)
  await flushPromises()
  expect(assign.mock.calls).toEqual([['https://broker.example/allow']])
  expect(reload.mock.calls.length).toBe(0)
  showPage('visible')
  await flushPromises()
  expect(reload.mock.calls.length).toBe(1)
})
