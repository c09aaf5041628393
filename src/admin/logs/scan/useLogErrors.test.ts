import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { ScannedLogError } from '@/types/logFile'
import { useLogErrors } from './useLogErrors'

vi.mock('@/shared/steps/notify')
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

const finding = (id: number, fields: Partial<ScannedLogError> = {}): ScannedLogError => ({
  id,
  severity: 'error',
  error_content: 'Full',
  file_name: 'app.log',
  line_number: id,
  is_resolved: false,
  created_at: '',
  ...fields,
})

async function open(answers: Record<string, unknown> = {}, isNested = true) {
  const page = { data: [finding(1), finding(2)], meta: { total: 60 }, counts: { unresolved: 7 } }
  const sent = fakeService(({ body }) => {
    const { method } = body as { method: string }
    return answers[method] ?? (isNested ? { data: page } : page)
  })
  let errors!: ReturnType<typeof useLogErrors>
  mount({
    setup() {
      errors = useLogErrors()
      return () => null
    },
  })
  await flushPromises()
  const lists = () => sent.map(({ body }) => body as Record<string, unknown>).filter(({ page }) => page)
  return { errors, lists }
}

it.each([true, false])('reads a page with its counts, nested: %s', async (isNested) => {
  const { errors } = await open({}, isNested)
  expect(errors.list.rows.length).toBe(2)
  expect(errors.list.total).toBe(60)
  expect(errors.list.lastPage).toBe(4)
  expect(errors.counts.value).toMatchObject({ unresolved: 7, critical: 0 })
})

it('searches at once and on the same page, but sends a chosen filter only with the next search', async () => {
  const { errors, lists } = await open()
  await errors.list.show({ page: 3 })
  errors.list.filter({ resolved: 'true' })
  await flushPromises()
  expect(lists()).toHaveLength(2)
  errors.list.filter({ search: 'd' })
  await flushPromises()
  errors.list.filter({ search: null })
  await flushPromises()
  const asked = { severity: null, resolved: 'true', page: 3, per_page: 15 }
  expect(lists().slice(2)).toMatchObject([
    { ...asked, search: 'd' },
    { ...asked, search: null },
  ])
})

it.each<[string, unknown, [string, string], number]>([
  ['done', { data: { success: true, message: '2 found' } }, ['positive', '2 found'], 2],
  ['refused', { data: { success: false, message: 'Another scan runs' } }, ['negative', 'Another scan runs'], 2],
  ['lost', new Refusal(500, { message: 'Down' }), ['negative', 'Down'], 1],
])('loads the list after a scan that was answered: %s', async (_, answer, notice, loads) => {
  const { errors, lists } = await open({ adminLogErrorsScan: answer })
  await errors.scan()
  await flushPromises()
  expect(vi.mocked(notify).mock.calls).toEqual([notice])
  expect(lists()).toHaveLength(loads)
})

it('shows an analysis in the row and in the details of the same finding', async () => {
  const reviewed = finding(2, { ai_review: 'The disk is full.' })
  const answers: Record<string, unknown> = { adminLogErrorAnalyze: { success: true, error: reviewed } }
  const { errors } = await open(answers)
  answers.adminLogErrorsList = { data: { data: [finding(1), reviewed] } }
  const analyse = async (one: ScannedLogError) => {
    await errors.analysis.run(one)
    await flushPromises()
  }
  errors.opened.value = finding(1)
  await analyse(finding(2))
  expect(errors.list.rows).toEqual([finding(1), reviewed])
  expect(errors.opened.value.id).toBe(1)
  errors.opened.value = finding(2)
  await analyse(finding(2))
  expect(errors.opened.value).toEqual(reviewed)

  answers.adminLogErrorAnalyze = { success: false, error: 'No budget left' }
  await analyse(finding(1))
  expect(notify).toHaveBeenLastCalledWith('negative', 'No budget left')

  answers.adminLogErrorAnalyze = new Refusal(504)
  answers.adminLogErrorsList = { data: { data: [finding(1, { ai_review: 'A bug.' }), reviewed] } }
  errors.opened.value = finding(1)
  await analyse(finding(1))
  expect(errors.opened.value).toMatchObject({ id: 1, ai_review: 'A bug.' })
})
