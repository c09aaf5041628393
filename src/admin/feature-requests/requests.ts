import { recordsOf } from '@/shared/answers/rows'
import { toDate } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import { choices, type Field, type FieldValues } from '@/shared/forms/fields'
import type { FeatureRequest } from '@/types/featureRequest'
import type { Column } from '@/ui/columns'

const WORK = {
  pending: 'Pending',
  processing: 'Processing',
  checklist_created: 'Checklist Created',
  in_progress: 'In Progress',
  completed: 'Completed',
  cancelled: 'Cancelled',
}
const CODE = {
  pending_sync: 'Pending Sync',
  synced_to_local: 'Synced to Local',
  branch_created: 'Branch Created',
  pr_created: 'PR Created',
  merged: 'Merged',
}

const TONES: Partial<Record<string, Tone>> = {
  processing: 'warn',
  checklist_created: 'profit',
  in_progress: 'info',
  completed: 'profit',
  cancelled: 'loss',
  synced_to_local: 'warn',
  branch_created: 'info',
  pr_created: 'accent',
  merged: 'profit',
}
export const stateTone = (state?: string | null): Tone =>
  (state && Object.hasOwn(TONES, state) && TONES[state]) || 'neutral'

/** Writes "pr_created" as "Pr Created". */
export const stateText = (state?: string | null) =>
  (state ?? '—').replaceAll('_', ' ').replace(/(^|\s)\S/g, (letter) => letter.toUpperCase())

export const filterFields: Field[] = [
  { name: 'search', label: 'Search', kind: 'search', placeholder: 'Search...' },
  { name: 'status', label: 'Status', options: choices(WORK), clearable: true },
  { name: 'sync_status', label: 'Sync', options: choices(CODE), clearable: true },
]

/** The requests that fit the filters, newest first. */
export function shownRequests(requests: readonly FeatureRequest[], { search, status, sync_status }: FieldValues) {
  const text = String(search ?? '').toLowerCase()
  const hasText = ({ title, raw_request_text, id }: FeatureRequest) =>
    [title, raw_request_text, id].some((value) => String(value).toLowerCase().includes(text))
  const fits = (request: FeatureRequest) =>
    hasText(request) && (!status || request.status === status) && (!sync_status || request.sync_status === sync_status)
  const time = ({ created_at }: FeatureRequest) => Date.parse(created_at) || 0
  return requests.filter(fits).sort((one, other) => time(other) - time(one))
}

export function countsOf(requests: readonly FeatureRequest[]) {
  const count = (key: 'status' | 'sync_status', state: string) =>
    requests.filter((request) => request[key] === state).length
  return [
    { label: 'Total', value: requests.length },
    { label: 'Pending', value: count('status', 'pending') },
    { label: 'Checklists', value: count('status', 'checklist_created') },
    { label: 'Completed', value: count('status', 'completed') },
    { label: 'Ready', value: count('sync_status', 'synced_to_local') },
    { label: 'PRs', value: count('sync_status', 'pr_created') },
  ]
}

export const tasksOf = ({ checklists }: FeatureRequest) =>
  recordsOf(checklists).filter(({ is_duplicate }) => !is_duplicate).length

const TITLE_LENGTH = 40
const shortened = (title: unknown) => {
  const text = String(title ?? '')
  return text.length > TITLE_LENGTH ? `${text.slice(0, TITLE_LENGTH)}...` : text
}
const localDay = (time: unknown) => toDate(String(time ?? ''))?.toLocaleDateString() ?? '—'

export const columns: Column<FeatureRequest>[] = [
  { name: 'id', label: 'FR #', sortable: true, format: (id) => `FR-${String(id)}` },
  { name: 'title', label: 'Title', sortable: true, isTitle: true, format: shortened },
  { name: 'status', label: 'Status', sortable: true },
  { name: 'sync_status', label: 'Sync', sortable: true },
  { name: 'admin', label: 'Created By', sortable: true, value: ({ admin }) => admin?.name || 'Unknown' },
  {
    name: 'images',
    label: 'Images',
    sortable: true,
    value: ({ attachment_data }) => attachment_data?.length ?? 0,
    format: (count) => (count ? String(count) : '—'),
  },
  { name: 'tasks', label: 'Tasks', sortable: true, value: ({ checklists }) => checklists?.length ?? 0 },
  { name: 'created_at', label: 'Created', sortable: true, format: localDay },
]
