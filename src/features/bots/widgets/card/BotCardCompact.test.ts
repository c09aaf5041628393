import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { deferred } from '@/testing/deferred'
import { usePlanStore } from '@/stores/planStore'
import type { Bot } from '@/types/bot'
import BotCardCompact from './BotCardCompact.vue'

vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))

const QBtn = { props: ['label', 'disable'], template: '<button :disabled="disable">{{ label }}</button>' }
const unseen = ['QIcon', 'QTooltip', 'QMenu', 'QList', 'QItem', 'QItemSection', 'RouterLink']
const stubs = { QBtn, ...Object.fromEntries(unseen.map((name) => [name, true])) }
const scalper: Bot = { id: 7, name: 'Scalper', status: true, isLive: true, isInSafeMode: false }

function show(bot: Partial<Bot> = {}) {
  const heard = { onToggleStatus: vi.fn(), onToggleLive: vi.fn(), onToggleSafeMode: vi.fn() }
  const card = mount(BotCardCompact, {
    props: { bot: { ...scalper, ...bot }, ...heard },
    global: { stubs, directives: { closePopup: {} } },
  })
  const button = (label: string) => card.findAll('button').find((one) => one.text() === label)
  return { card, heard, button }
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(confirmAction).mockReset()
})

it.each([
  ['DEACTIVATE', 'onToggleStatus', 'DEACTIVATE bot "Scalper"?'],
  ['TO PAPER', 'onToggleLive', 'SWITCH TO PAPER TRADING MODE for "Scalper"? Any open live orders will be closed.'],
  [
    'Trading',
    'onToggleSafeMode',
    'Enable safe mode for "Scalper"? Bot will pause adding new lots. All open trades will be closed.',
  ],
] as const)('%s sends what was asked, though the bot has changed or gone meanwhile', async (label, event, message) => {
  const answer = deferred<boolean>()
  vi.mocked(confirmAction).mockReturnValue(answer.promise)
  const { card, heard, button } = show()
  await button(label)?.trigger('click')
  expect(confirmAction).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message }))

  await card.setProps({ bot: { ...scalper, id: 8, status: false, isLive: false, isInSafeMode: true } })
  card.unmount()
  answer.resolve(true)
  await answer.promise
  expect(heard[event]).toHaveBeenCalledExactlyOnceWith(7, event !== 'onToggleSafeMode')
})

it('changes nothing when the question is answered with no', async () => {
  vi.mocked(confirmAction).mockResolvedValue(false)
  const { heard, button } = show({ status: false })
  await button('ACTIVATE')?.trigger('click')
  await Promise.resolve()
  expect(confirmAction).toHaveBeenCalledOnce()
  expect(heard.onToggleStatus).not.toHaveBeenCalled()
})

it('lets a paper bot go live only where the plan allows it, and a live bot always go back', async () => {
  expect(show().button('TO PAPER')?.attributes()).not.toHaveProperty('disabled')
  const { card, button } = show({ isLive: false })
  expect(button('TO LIVE')?.attributes()).toHaveProperty('disabled')
  usePlanStore().setFromDashboard({ isLiveAllowed: true })
  await card.vm.$nextTick()
  expect(button('TO LIVE')?.attributes()).not.toHaveProperty('disabled')
  await card.setProps({ canToggleLive: false })
  expect(button('TO LIVE')?.attributes()).toHaveProperty('disabled')
})
