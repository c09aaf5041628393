import { formatTime, TIME_FORMS, type TimeLike } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { SupervisorAction, SupervisorProgram } from '@/types/supervisor'
import type { Column } from '@/ui/columns'

export const STATE_TONES: Partial<Record<string, Tone>> = {
  RUNNING: 'profit',
  PARTIAL: 'warn',
  STARTING: 'warn',
  STOPPING: 'warn',
  FATAL: 'loss',
  BACKOFF: 'loss',
}

const ACTIONS: Partial<Record<string, string>> = { start: 'Start', stop: 'Stop', force_stop: 'Force stop' }

/** Writes an action as "Force stop · done". */
export const actionText = ({ action, status }: SupervisorAction) => `${ACTIONS[action] ?? action} · ${status}`

export function actionTone({ status, force }: SupervisorAction): Tone {
  if (status === 'blocked') return 'warn'
  return status === 'failed' || force ? 'loss' : 'profit'
}

const MOMENT = { ...TIME_FORMS.exact, hour: '2-digit', hourCycle: 'h23' } as const

export const PROGRAM_COLUMNS: Column<SupervisorProgram>[] = [
  {
    name: 'name',
    label: 'Program',
    sortable: true,
    strong: true,
    caption: ({ queue }) => (queue ? `queue: ${queue}` : null),
  },
  { name: 'state', label: 'State', sortable: true },
  { name: 'running', label: 'Running', value: ({ running, total }) => `${running ?? '—'}/${total ?? '—'}` },
  { name: 'uptime', label: 'Uptime' },
]

export const ACTION_COLUMNS: Column<SupervisorAction>[] = [
  { name: 'program', label: 'Program', strong: true },
  { name: 'action', label: 'Action' },
  { name: 'user', label: 'By' },
  { name: 'reason', label: 'Reason' },
  {
    name: 'created_at',
    label: 'When',
    align: 'right',
    format: (time) => formatTime(time as TimeLike, MOMENT, { own: true }),
  },
]
