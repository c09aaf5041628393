import { expect, it } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import type { FeatureRequest } from '@/types/featureRequest'
import { cellText } from '@/ui/columns'
import { fileRequest } from './api'
import { columns, shownRequests, stateText, tasksOf } from './requests'

const request = (id: number, rest: Partial<FeatureRequest> = {}): FeatureRequest => ({
  id,
  title: `Title ${id}`,
  raw_request_text: 'Text',
  status: 'pending',
  sync_status: 'merged',
  created_at: `2026-01-${id}T10:00:00Z`,
  ...rest,
})

it('finds requests by their number and by their words, newest first', () => {
  const all = [request(12), request(21), request(30, { raw_request_text: 'Like 12', status: 'completed' })]
  const ids = (filters: object) => shownRequests(all, { ...filters }).map(({ id }) => id)
  expect(ids({})).toEqual([30, 21, 12])
  expect(ids({ search: '12' })).toEqual([30, 12])
  expect(ids({ search: 'LIKE', status: 'pending' })).toEqual([])
})

it('cuts long titles, counts tasks once, and writes states as words', () => {
  const title = columns.find(({ name }) => name === 'title')
  if (!title) throw new Error('no column')
  expect(cellText(title, request(1, { title: 'x'.repeat(40) }))).toHaveLength(40)
  expect(cellText(title, request(1, { title: 'x'.repeat(41) }))).toBe(`${'x'.repeat(40)}...`)
  expect(tasksOf(request(1, { checklists: [{}, { is_duplicate: true }, { is_duplicate: false }] }))).toBe(2)
  expect(stateText('synced_to_local')).toBe('Synced To Local')
})

it('sends only references that were touched, and every image', async () => {
  const sent = fakeService(() => ({ success: true }))
  const image = new File(['x'], 'a.png')
  await fileRequest({ title: ' A ', raw_request_text: 'B', reference_page: ' ', reference_trade_id: null }, [
    image,
    image,
  ])
  const parts = [...(sent[0]?.body as FormData).entries()].map(([name, value]) => [
    name,
    value instanceof File || value,
  ])
  expect(parts).toEqual([
    ['title', 'A'],
    ['raw_request_text', 'B'],
    ['reference_trade_id', ''],
    ['attachments[]', true],
    ['attachments[]', true],
  ])
})
