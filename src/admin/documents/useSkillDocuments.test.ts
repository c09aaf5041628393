import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { forgetDrafts, keepDraftsOf } from '@/shared/forms/keptDrafts'
import { confirmAction } from '@/shared/steps/confirmAction'
import { deferred } from '@/testing/deferred'
import { Refusal, fakeService, type SentRequest } from '@/testing/fakeService'
import type { FileEntry } from '@/types/documents'
import { sizeText, useSkillDocuments } from './useSkillDocuments'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
vi.mock('@/shared/steps/confirmAction')

const entry = (file: string): FileEntry => ({ file, title: file, filename: `${file}.md`, size: 3, updated_at: 'then' })

/** A service with two documents; `answer` may answer in its place. */
function open(answer: (request: SentRequest) => unknown = () => undefined, files = [entry('one'), entry('two')]) {
  const sent = fakeService((request) => {
    const own = answer(request)
    if (own !== undefined) return own
    const [, file] = /skill-knowledge\/([\w/]+)$/.exec(request.path) ?? []
    return file ? { content: `Text of ${file}`, updated_at: 'now' } : { files }
  })
  const documents = useSkillDocuments()
  const saved = () => sent.filter(({ verb }) => verb === 'put').map(({ path, body }) => [path.split('/').at(-1), body])
  return { documents, saved }
}

it('saves a text to the file that it was read from, even if another file was still loading', async () => {
  const late = deferred<unknown>()
  const { documents, saved } = open(({ path }) => (path.endsWith('/two') ? late.promise : undefined))
  await flushPromises()
  void documents.open('two')
  expect(documents.canEdit.value).toBe(false)

  void documents.open('one')
  await flushPromises()
  late.resolve({ content: 'Too late', updated_at: '' })
  await flushPromises()
  documents.edit()
  documents.type('Größe')
  await documents.save()
  expect(saved()).toEqual([['one', { content: 'Größe' }]])
  expect(documents.shown.value).toMatchObject({ file: 'one', content: 'Größe' })
  expect(documents.entry.value?.size).toBe(7)
})

it('keeps what was typed when saving fails, and names the reason', async () => {
  const { documents } = open(({ verb }) =>
    verb === 'put' ? new Refusal(500, { error: 'The disk is full', message: 'Server Error' }) : undefined,
  )
  await flushPromises()
  documents.edit()
  documents.type('New')
  await documents.save()
  expect(documents.failed.value).toBe('The disk is full')
  await documents.reload()
  expect(documents.failed.value).toBeNull()
  expect(documents.edited.value?.content).toBe('New')
  expect(documents.shown.value.content).toBe('Text of one')

  await documents.save()
  documents.cancel()
  expect(documents.failed.value).toBeNull()
})

it('puts a text that is still being saved into no other document', async () => {
  const late = deferred<unknown>()
  const { documents } = open(({ verb }) => (verb === 'put' ? late.promise : undefined))
  await flushPromises()
  documents.edit()
  documents.type('For one alone')
  void documents.save()
  await flushPromises()
  documents.cancel()
  await documents.open('two')
  late.resolve({ updated_at: 'last' })
  await flushPromises()
  documents.edit()
  expect(documents.edited.value).toEqual({ file: 'two', content: 'Text of two' })
})

it('brings unsaved writing back when the screen opens again, and only in its own document', async () => {
  keepDraftsOf('7')
  const first = open().documents
  await flushPromises()
  first.edit()
  first.type('Long')
  await flushPromises()

  const { documents, saved } = open()
  await flushPromises()
  expect(documents.edited.value).toEqual({ file: 'one', content: 'Long' })
  expect(documents.draft.isBack.value).toBe(true)
  await documents.save()
  expect(saved()).toEqual([['one', { content: 'Long' }]])
  expect(documents.edited.value).toBe(null)
  expect(documents.shown.value.content).toBe('Long')
  await documents.open('two')
  expect(documents.edited.value).toBe(null)
  expect(documents.shown.value.content).toBe('Text of two')
  forgetDrafts()
})

it('first opens the document with unsaved writing, and asks before this replaces a newer text', async () => {
  keepDraftsOf('7')
  const first = open().documents
  await flushPromises()
  await first.open('two')
  first.edit()
  first.type('Mine')
  await flushPromises()

  let theirs = { content: 'Theirs', updated_at: 'later' }
  const { documents, saved } = open(({ verb, path }) => {
    if (verb === 'put') return { updated_at: 'last' }
    return path.endsWith('/two') ? theirs : undefined
  })
  await flushPromises()
  expect(documents.edited.value).toEqual({ file: 'two', content: 'Mine' })
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  await documents.save()
  expect(saved()).toEqual([])
  expect(documents.edited.value?.content).toBe('Mine')
  vi.mocked(confirmAction).mockResolvedValueOnce(true)
  await documents.save()
  expect(saved()).toEqual([['two', { content: 'Mine' }]])

  // A text that was saved here is no colleague's, however the service words its time.
  theirs = { content: 'Mine', updated_at: 'just now' }
  documents.edit()
  documents.type('Mine too')
  await documents.save()
  expect(saved().length).toBe(2)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(2)
  theirs = { content: 'Theirs again', updated_at: 'even later' }
  documents.edit()
  documents.type('Mine once more')
  vi.mocked(confirmAction).mockResolvedValueOnce(false)
  await documents.save()
  expect(saved().length).toBe(2)
  expect(vi.mocked(confirmAction).mock.calls.length).toBe(3)
  forgetDrafts()
})

it('leaves the slashes of a key in the path as they are', async () => {
  const { documents } = open(undefined, [entry('agents/one')])
  await flushPromises()
  expect(documents.shown.value.content).toBe('Text of agents/one')
})

it('calls a file without a title by its file name or key, and leaves out one without a key', async () => {
  const nameless = { title: null, filename: null, size: null, updated_at: null }
  const { documents } = open(undefined, [
    { ...nameless, file: 'one' },
    { ...nameless, file: 'two', filename: 'two.md' },
    { ...nameless, file: '' },
  ])
  await flushPromises()
  expect(documents.files.value.map(({ title }) => title)).toEqual(['one', 'two.md'])
})

it('offers no editing while a failed load hides the text', async () => {
  let isDown = false
  const { documents } = open(() => (isDown ? new Refusal(500, {}) : undefined))
  await flushPromises()
  isDown = true
  await documents.reload()
  expect(documents.canEdit.value).toBe(false)
})

it('ignores typing while a text is being saved', async () => {
  const answer = deferred<unknown>()
  const { documents, saved } = open(({ verb }) => (verb === 'put' ? answer.promise : undefined))
  await flushPromises()
  documents.edit()
  documents.type('First')
  const saving = documents.save()
  documents.type('Second')
  void documents.save()
  answer.resolve({ updated_at: 'later' })
  await saving
  expect(saved()).toEqual([['one', { content: 'First' }]])
  expect(documents.shown.value).toMatchObject({ content: 'First', updated_at: 'later' })
})

it('treats an answer without a text as a failure, and saves nothing where there is no file', async () => {
  const broken = open(({ path }) => (path.endsWith('/one') ? {} : undefined)).documents
  await flushPromises()
  expect(broken.failed.value).toBeTruthy()
  expect(broken.canEdit.value).toBe(false)
  const unknown = open(() => new Refusal(500, {})).documents
  await flushPromises()
  expect(unknown.canEdit.value).toBe(false)

  const { documents, saved } = open(undefined, [])
  await flushPromises()
  documents.edit()
  expect(documents.edited.value).toMatchObject({ file: '', content: '' })
  await documents.save()
  expect(saved()).toEqual([])
})

it.each([
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1536, '1.5 KB'],
  [1_048_576, '1.0 MB'],
])('writes %i bytes as %s', (size, text) => {
  expect(sizeText(size)).toBe(text)
})
