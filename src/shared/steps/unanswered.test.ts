import { beforeEach, expect, it, vi } from 'vitest'
import { ServiceFailure } from '@/shared/answers/failures'
import { confirmAction } from './confirmAction'
import { notify } from './notify'
import { SENDING } from './unanswered'
import { useAction } from './useAction'

vi.mock('./notify')
vi.mock('./confirmAction')
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(false)
})

const LOST = new ServiceFailure('Network Error')
const REFUSED = new ServiceFailure('', { status: 422, body: { message: 'No title' } })

it('asks before it sends again what may have arrived', async () => {
  const send = vi.fn<(mail: object) => Promise<object>>().mockRejectedValueOnce(LOST)
  const look = vi.fn()
  const { run, isUnsure } = useAction(send, { failed: 'Not sent', unsure: SENDING, unanswered: look })
  await run({})
  expect(notify).toHaveBeenLastCalledWith('warning', SENDING.text)
  expect(look).toHaveBeenCalledOnce()

  await run({})
  expect(send).toHaveBeenCalledOnce()

  // A refusal says nothing of the first try.
  vi.mocked(confirmAction).mockResolvedValue(true)
  send.mockRejectedValueOnce(REFUSED)
  await run({})
  expect(notify).toHaveBeenLastCalledWith('negative', 'No title')
  expect(isUnsure()).toBe(true)

  send.mockResolvedValue({ success: true })
  await run({})
  await run({})
  expect(send.mock.calls.length).toBe(4)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(3)
})

it('asks no question for another row, nor once the screen has forgotten the lost try', async () => {
  const send = vi.fn<(row: { id: number }) => Promise<object>>().mockRejectedValueOnce(LOST).mockResolvedValue({})
  const { run, forget } = useAction(send, { failed: 'Not sent', unsure: SENDING })
  await run({ id: 1 })
  await run({ id: 2 })
  forget()
  await run({ id: 1 })
  expect(send).toHaveBeenCalledTimes(3)
  expect(confirmAction).not.toHaveBeenCalled()
})
