import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { AxiosError } from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { remakeScreen } from '@/shared/forms/keptChoice'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeMethods } from '@/testing/fakeService'
import type { AllottedUser } from '@/types/allotment'
import { useAllotment } from './useAllotment'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})

const machines = [
  { key: 'hub', name: 'Hub', isCurrent: true, aaPanelPassword: 'made-up' },
  { key: 'box', name: 'Box' },
]
const user = (id: number): AllottedUser => ({ id, user_id: id * 10 })

/**
 * Opens the screen's logic. `answers` holds the replies that come at once, by method; other requests wait for `answer`.
 */
async function open(answers: Record<string, unknown> = {}) {
  const service = fakeMethods({ listMachines: { data: { machines, currentMachineKey: 'hub' } }, ...answers })
  let allotment: ReturnType<typeof useAllotment> | undefined
  const screen = mount(
    defineComponent(() => {
      allotment = useAllotment()
      return () => null
    }),
  )
  await flushPromises()
  if (!allotment) throw new Error('The screen did not open')
  /** The bodies of all requests with this method, in the order in which they were sent. */
  const bodies = (method: string) => service.requests.map(({ body }) => body).filter((body) => body.method === method)
  const answer = async (method: string, reply: unknown) => {
    service.requests.findLast(({ body }) => body.method === method)?.answer(reply)
    await flushPromises()
  }
  return { ...allotment, bodies, answer, screen }
}

const LIST = 'listEnterpriseAllottedUsers'
const told = () => vi.mocked(notify).mock.calls.map(([type, text]) => `${type}: ${text}`)

it('shows only users of the chosen machine, and removes a user from the machine of the row', async () => {
  const { machine, shown, targets, bodies, answer, disAllot } = await open()
  expect(JSON.stringify(targets.data.value)).not.toContain('made-up')
  expect(bodies(LIST)).toEqual([{ method: LIST, machine: 'hub' }])
  await answer(LIST, { data: { allotted_users: [user(1)], total_bots: 4 } })
  expect(shown.value).toMatchObject({ machine: 'hub', bots: 4, users: [user(1)] })

  const row = shown.value?.users[0]
  let agree: (yes: boolean) => void = () => undefined
  vi.mocked(confirmAction).mockReturnValue(new Promise((resolve) => (agree = resolve)))
  if (row) void disAllot.run(row, machine.value)
  machine.value = 'box'
  expect(shown.value).toBeNull()
  agree(true)
  await flushPromises()
  expect(bodies('enterpriseDisAllotUser')).toEqual([{ method: 'enterpriseDisAllotUser', machine: 'hub', user_id: 10 }])
})

it("allots by e-mail, by id or by both, and shows the service's reason for a refusal", async () => {
  const { wanted, allotUser, bodies, answer } = await open()
  wanted.value = { email: '  ', userId: null }
  allotUser()
  expect(told()).toEqual(['warning: Provide a user email or user id to allot.'])
  wanted.value = { email: 'a@b.example', userId: NaN }
  allotUser()
  expect(told().at(-1)).toBe('warning: Enter a number as the user ID.')
  wanted.value = { email: ' a@b.example ', userId: 7 }
  allotUser()
  await flushPromises()
  const sent = { method: 'enterpriseAllotUser', machine: 'hub', email: 'a@b.example', user_id: 7 }
  expect(bodies('enterpriseAllotUser')).toEqual([sent])
  await answer('enterpriseAllotUser', { success: false, errors: { user: ['Nobody is called so.'] } })
  expect(told().at(-1)).toBe('negative: Nobody is called so.')
  expect(wanted.value.userId).toBe(7)

  allotUser()
  await flushPromises()
  await answer('enterpriseAllotUser', { data: { message: '' } })
  expect(told().at(-1)).toBe('positive: User allotted.')
  expect(wanted.value.userId).toBe(null)
  expect(bodies(LIST).length).toBe(3)
})

it('asks before it allots to a machine that only a refresh has chosen', async () => {
  const { machine, wanted, loadTargetMachines, allotUser, bodies } = await open()
  vi.mocked(confirmAction).mockResolvedValue(false)
  machine.value = 'box'
  await loadTargetMachines()
  wanted.value = { email: '', userId: 7 }
  allotUser()
  await flushPromises()
  expect(vi.mocked(confirmAction).mock.calls.map(([{ message }]) => message)).toEqual([
    expect.stringContaining('Allot the user to Hub (hub)'),
  ])
  machine.value = 'box'
  machine.value = 'hub'
  allotUser()
  await flushPromises()
  expect(bodies('enterpriseAllotUser')).toEqual([{ method: 'enterpriseAllotUser', machine: 'hub', user_id: 7 }])
  expect(confirmAction).toHaveBeenCalledOnce()
})

it('keeps a machine that is chosen while the list loads, even the one that was chosen before', async () => {
  const { machine, loadTargetMachines } = await open()
  machine.value = 'box'
  const loading = loadTargetMachines()
  machine.value = 'hub'
  machine.value = 'box'
  await loading
  expect(machine.value).toBe('box')
})

it('keeps the chosen machine when the screen is made anew', async () => {
  const former = await open()
  former.machine.value = 'box'
  remakeScreen(() => former.screen.unmount())
  const { machine, bodies } = await open()
  expect(machine.value).toBe('box')
  expect(bodies(LIST)).toEqual([{ method: LIST, machine: 'box' }])
})

it('asks before it allots another user while the last one may still be on the way', async () => {
  const { wanted, allotUser, bodies, answer } = await open()
  const allot = async (userId: number) => {
    wanted.value = { email: '', userId }
    allotUser()
    await flushPromises()
    return bodies('enterpriseAllotUser').length
  }
  vi.mocked(confirmAction).mockResolvedValue(false)
  expect(await allot(7)).toBe(1)
  await answer('enterpriseAllotUser', Promise.reject(new AxiosError('Network Error')))
  await answer(LIST, { data: {} })
  expect(await allot(7)).toBe(1)
  expect(vi.mocked(confirmAction).mock.calls.map(([{ title }]) => title)).toEqual(['Allot all the same?'])
})

it('neither allots nor removes anybody without a machine', async () => {
  const { wanted, allotUser, bodies, targets } = await open({ listMachines: { success: false } })
  expect(targets.failed.value !== null).toBe(true)
  expect(bodies(LIST)).toEqual([{ method: LIST, machine: '' }])
  wanted.value = { email: 'a@b.example', userId: null }
  allotUser()
  await flushPromises()
  expect(told()).toEqual(['warning: Choose a machine first.'])
  expect(bodies('enterpriseAllotUser')).toEqual([])
})
