import { pathCall } from '@/app/pathCall'
import { toNumber } from '@/shared/formats/formatters'
import { formatTime } from '@/shared/formats/times'
import type { PageAnswer, Place } from '@/shared/loads/usePagedList'
import type { Tone } from '@/shared/formats/tones'
import type { PlaygroundOrderAttempt } from '@/types/playground'
import type { Column } from '@/ui/columns'
import { MOMENT } from '../moment'

export async function fetchHistory({ page, perPage }: Place): Promise<PageAnswer<PlaygroundOrderAttempt>> {
  const query = { page, per_page: perPage }
  const { data, total, last_page } = await pathCall('GET /admin/order-manager-playground/history', {
    query,
    isVerbatim: true,
  })
  return { data, meta: { total: toNumber(total), last_page } }
}

/** The ways on which an order reaches the broker: through an order manager's proxy, or directly. */
export const ROUTES: Partial<Record<string, { label: string; tone: Tone }>> = {
  proxy: { label: 'Proxy', tone: 'warn' },
  direct: { label: 'Direct', tone: 'profit' },
}

export const historyColumns: Column<PlaygroundOrderAttempt>[] = [
  { name: 'id', label: 'ID' },
  { name: 'success', label: 'Status' },
  { name: 'derivative_name', label: 'Instrument', isTitle: true },
  { name: 'routed_via', label: 'Route' },
  { name: 'order_id', label: 'Order ID', whole: true },
  {
    name: 'execution_time_ms',
    label: 'Time',
    num: true,
    format: (time) => (toNumber(time, NaN) >= 0 ? `${String(time)}ms` : '—'),
  },
  { name: 'request_payload', label: 'Details' },
  {
    name: 'created_at',
    label: 'Date',
    format: (time) => formatTime(time as string, { ...MOMENT, year: 'numeric' }, { own: true, missing: '' }),
  },
]
