import type { FeatureRequest } from '@/types/featureRequest'
import { isoText } from './calendar'

const DAY = 86_400_000

const WISHES: readonly [title: string, text: string, status: string, sync: string, tasks: number][] = [
  [
    'Show the reason of a refused order in the trade card',
    'Users ask support why an order was refused.\nThe broker tells the reason, and we only keep it in the log.',
    'checklist_created',
    'synced_to_local',
    4,
  ],
  ['Daily report by Telegram', 'The mail comes too late for some.', 'in_progress', 'branch_created', 3],
  ['Dark charts in printed reports', 'Printed on paper, they cost a lot of ink.', 'cancelled', 'pending_sync', 0],
  ['Filter bots by strategy', 'With more than twenty bots the list gets long.', 'completed', 'merged', 2],
  ['Export of receipts', 'One file for the whole year, for the tax office.', 'in_progress', 'pr_created', 5],
  ['Warn before a broker session ends', 'An hour before, by notice.', 'pending', 'pending_sync', 0],
]

/** The feature requests of a new world, newest first. */
export const usualRequests = (now: number): FeatureRequest[] =>
  WISHES.map(([title, raw_request_text, status, sync_status, tasks], place) => ({
    id: WISHES.length - place,
    title,
    raw_request_text,
    status,
    sync_status,
    admin: { name: 'Arjun Menon' },
    attachment_data: [],
    // The fourth task repeats another one.
    checklists: Array.from({ length: tasks }, (_, task) => ({ is_duplicate: task === 3 })),
    created_at: isoText(now - (place + 1) * 4 * DAY),
  }))
