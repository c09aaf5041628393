import { formatTime, toDate } from '@/shared/formats/times'
import type { Tone } from '@/shared/formats/tones'
import type { UserRecord } from '@/types/user'
import type { Column } from '@/ui/columns'

const STATUS_TONES: Record<string, Tone> = { '': 'profit', approved: 'profit', pending: 'warn', rejected: 'loss' }
const LOGIN = { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' } as const

function statusText({ locked, status }: UserRecord): string {
  if (locked) return 'Locked'
  return status ? status.charAt(0).toUpperCase() + status.slice(1) : 'Unknown'
}

export const staffColumns: Column<UserRecord>[] = [
  { name: 'name', label: 'User' },
  { name: 'role', label: 'Role' },
  {
    name: 'status',
    label: 'Status',
    format: (_, staff) => statusText(staff),
    tone: (_, { locked, status }) => (locked ? 'loss' : STATUS_TONES[status ?? '']),
  },
  {
    name: 'last_login_at',
    label: 'Last login',
    format: (_, { last_login_at }) =>
      last_login_at ? formatTime(toDate(last_login_at), LOGIN, { own: true }) : 'Never',
  },
]
