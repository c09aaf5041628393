import { flushPromises } from '@vue/test-utils'
import { effectScope, nextTick, type EffectScope } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import { ServiceFailure } from '@/shared/answers/failures'
import { deferred } from '@/testing/deferred'
import { forgetDrafts, keepDraftsOf } from './keptDrafts'
import { useDraft } from './useDraft'

const KEY = 'orvix_drafts'
const empty = () => ({
  title: '',
  cost: null as number | null,
  pinned: false,
  ids: [] as number[],
  files: [] as File[],
})

/** A screen with the form. */
function open(key = 'notice', begin = empty) {
  const scope: EffectScope = effectScope()
  const draft = scope.run(() => useDraft(key, begin))
  if (!draft) throw new Error('No draft')
  return { ...draft, leave: () => scope.stop() }
}

/** Leaves what a reload of the page leaves: the stored drafts, but not yet the person whom they belong to. */
function reload(): void {
  const kept = sessionStorage.getItem(KEY)
  forgetDrafts()
  if (kept) sessionStorage.setItem(KEY, kept)
}

beforeEach(() => {
  forgetDrafts()
  keepDraftsOf('7')
})

it('keeps what was written over leaving, a reload and a new sign-in, for the same person', async () => {
  const file = new File(['x'], 'a.png')
  const first = open()
  first.form.value.title = 'Tonight'
  first.form.value.files.push(file)
  await nextTick()
  first.leave()
  expect(open('other').form.value).toEqual(empty())
  expect(open().form.value.title).toBe('Tonight')
  expect(open().form.value.files).toEqual([file])
  expect(open().isBack.value).toBe(true)

  reload()
  keepDraftsOf('7')
  expect(open().form.value).toEqual({ ...empty(), title: 'Tonight' })
  expect(open().isBack.value).toBe(true)
  reload()
  keepDraftsOf('8')
  expect(open().form.value).toEqual(empty())
  expect(sessionStorage.getItem(KEY)).toBe(null)
})

it.each([
  ['a sign-out', () => forgetDrafts()],
  ['acting as somebody else', () => keepDraftsOf('9')],
])('%s takes away what was written, also from the screen', async (_, change) => {
  const { form } = open()
  form.value.title = 'Tonight'
  await nextTick()
  change()
  expect(form.value.title).toBe('')
  expect(sessionStorage.getItem(KEY)).toBe(null)
  form.value.title = 'Late'
  await nextTick()
  keepDraftsOf('7')
  expect(open().form.value.title).toBe('')
  expect(sessionStorage.getItem(KEY)).toBe(null)
})

it.each([
  ['no JSON', {}],
  ['{"owner":"7","written":{"notice":"text"}}', {}],
  [{ title: 'text' }, {}],
  [{ changes: 'text', before: 'text', tried: 'text' }, {}],
  [{ changes: { title: 4, pinned: null, ids: [{}], cost: {}, more: 1 } }, {}],
  [{ changes: { title: [], ids: [4], cost: '12' } }, { ids: [4], cost: '12' }],
])('takes from the stored draft %j only what has the right form', (notice, read) => {
  forgetDrafts()
  sessionStorage.setItem(KEY, typeof notice === 'string' ? notice : JSON.stringify({ owner: '7', written: { notice } }))
  keepDraftsOf('7')
  expect(open().form.value).toEqual({ ...empty(), ...read })
})

it('lays what was written over the record as it is by now', async () => {
  const record = { ...empty(), title: 'Old', cost: 5 }
  const first = open()
  first.begin(record)
  expect(first.form.value).toEqual(record)
  expect(first.isWritten.value).toBe(false)
  first.form.value.title = ''
  await nextTick()
  reload()
  keepDraftsOf('7')
  const second = open()
  second.begin({ ...record, cost: 6 })
  expect(second.form.value).toEqual({ ...record, title: '', cost: 6 })
  expect(second.isBack.value).toBe(true)
  second.clear()
  expect(second.form.value).toEqual({ ...record, cost: 6 })
  expect(second.isWritten.value).toBe(false)
})

it.each([
  ['going away', () => undefined],
  ['a reload', reload],
])('lays a list over the one that others have changed, entry by entry, after %s too', async (_, goAway) => {
  const first = open()
  first.begin({ ...empty(), ids: [1, 2] })
  first.form.value.ids = [1, 2, 3]
  await nextTick()
  first.leave()
  goAway()
  keepDraftsOf('7')
  const second = open()
  second.begin({ ...empty(), ids: [2] })
  expect(second.form.value.ids).toEqual([2, 3])
})

it('begins with the values that its own screen gives by now', () => {
  let ids = [1]
  open('notice', () => ({ ...empty(), ids: [7] })).leave()
  const second = open('notice', () => ({ ...empty(), ids }))
  second.form.value.title = 'Tonight'
  ids = [2]
  second.begin()
  expect(second.form.value).toEqual({ ...empty(), title: 'Tonight', ids: [2] })
})

it.each([
  ['before there was an answer', () => new Promise<never>(() => undefined), true],
  ['after a lost answer', () => Promise.reject(new ServiceFailure('Lost')), true],
  ['after a refusal', () => Promise.reject(new ServiceFailure('No', { status: 422 })), false],
])('knows after a reload %s whether the text may have arrived', async (_, send, isTried) => {
  const { form, keptUntil } = open()
  form.value.title = 'Tonight'
  keptUntil(send()).catch(() => undefined)
  await flushPromises()
  reload()
  keepDraftsOf('7')
  const back = open()
  expect(back.form.value.title).toBe('Tonight')
  expect(back.isTried.value).toEqual(isTried)
  back.clear()
  expect(back.isTried.value).toBe(false)
})

it('keeps a refused text, and remembers that an earlier try may have arrived', async () => {
  const { form, keptUntil, isTried } = open()
  form.value.title = 'Tonight'
  await expect(keptUntil(Promise.reject(new ServiceFailure('Lost')))).rejects.toThrow()
  await expect(keptUntil(Promise.resolve({ success: false }))).rejects.toThrow()
  expect(open().form.value.title).toBe('Tonight')
  expect(isTried.value).toBe(true)
})

it.each([
  ['empties a form as a whole', {}, empty()],
  ['changes nothing in a form that somebody has gone on writing in', { title: 'Later' }, { title: 'Later', ids: [7] }],
])('an answer that comes after the user has gone away and back %s', async (_, since, left) => {
  const { form, keptUntil, leave } = open()
  form.value.title = 'Tonight'
  form.value.ids = [7]
  const answer = deferred<object>()
  const sent = keptUntil(answer.promise)
  leave()
  const back = open()
  expect(back.isBack.value).toBe(true)
  expect(back.isSending.value).toBe(true)
  Object.assign(back.form.value, since)
  answer.resolve({})
  await sent
  expect(back.form.value).toEqual({ ...empty(), ...left })
  expect(back.isSending.value).toBe(false)
})

it('does not mistake a new text in an emptied form for the one that was sent before', async () => {
  const { form, keptUntil, clear, isTried, isBack } = open()
  form.value.title = 'Tonight'
  const sent = keptUntil(Promise.reject(new ServiceFailure('Lost')))
  clear()
  form.value.title = 'Tomorrow'
  await expect(sent).rejects.toThrow()
  expect(form.value.title).toBe('Tomorrow')
  expect(isTried.value).toBe(false)
  expect(isBack.value).toBe(false)
})
