import { expect, test, vi } from 'vitest'
import { pathCall } from '@/app/pathCall'
import { fakeService, Refusal } from '@/testing/fakeService'
import { useResetRequest } from './useResetRequest'

const TEXTS = { done: 'Done', failed: 'Failed', refused: 'Invalid link' }

test.each([
  [new Refusal(422, { message: 'Too short.' }), 'Too short.', false],
  [new Refusal(422, {}), 'Invalid link', false],
  [new Refusal(503, {}), 'Failed', false],
  [new Refusal(500, { message: 'Server Error' }), '', true],
  [new Refusal(502, '<html>Bad Gateway</html>'), '', true],
])('%o is told as "%s", and leaves the outcome open: %s', async (answer, text, isOpen) => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  fakeService(() => answer)
  const body = { email: 'a@b.in' }
  const { error, isUnsure, done, send } = useResetRequest(
    () => pathCall('POST /password/email', { body, keepsSession: true }),
    TEXTS,
  )
  await send()
  expect(error.value).toEqual(text)
  expect(isUnsure.value).toEqual(isOpen)
  expect(done.value).toBe(false)
  expect(log).toHaveBeenCalledOnce()
  fakeService(() => ({ message: 'Sent' }))
  await send()
  expect(error.value).toBe('')
  expect(done.value).toBe(true)
})
