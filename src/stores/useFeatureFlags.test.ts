import { beforeEach, expect, it, vi } from 'vitest'

/** Loads the flags' module anew. They live as long as the page, so each test gets a page of its own. */
async function freshPage() {
  vi.resetModules()
  const { fakeService, Refusal } = await import('@/testing/fakeService')
  const { useFeatureFlags } = await import('./useFeatureFlags')
  return { fakeService, Refusal, useFeatureFlags }
}

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
})

it('asks once for callers at the same time, and keeps the defaults of flags that are left out', async () => {
  const { fakeService, useFeatureFlags } = await freshPage()
  const sent = fakeService(() => ({ data: { flags: { support_chat: false } } }))
  const one = useFeatureFlags()
  const other = useFeatureFlags()
  await Promise.all([one.fetchFlags(), other.fetchFlags()])
  expect(sent.map(({ path, body }) => ({ path, body }))).toEqual([
    { path: '/v1/system', body: { method: 'getFeatureFlags' } },
  ])
  expect(other.flags.value).toMatchObject({
    support_chat: false,
    live_trading: true,
    user_ai_helper_only_admin_access: false,
  })
  expect(other.loaded.value).toBe(true)
  await one.fetchFlags()
  expect(sent).toHaveLength(2)
})

it('keeps what it has when the service fails', async () => {
  const { fakeService, Refusal, useFeatureFlags } = await freshPage()
  fakeService(() => new Refusal(500))
  const { flags, loaded, loading, fetchFlags } = useFeatureFlags()
  await fetchFlags()
  expect(flags.value.support_chat).toBe(true)
  expect(loaded.value).toBe(false)
  expect(loading.value).toBe(false)
})
