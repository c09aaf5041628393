import type { Numeric } from './api'

/** More jobs waited in a queue than it should hold. */
export interface QueueAlertRecord {
  id: Numeric
  queue_name: string
  pending_count: Numeric
  threshold: Numeric
  connection: string
  recorded_at: string | null
  data?: { worker_count?: number; memory_mb?: number } | null
}

export interface PendingPoint {
  /** A time, or its milliseconds. */
  x: string | number
  queue_name: string
  pending: Numeric
}

export interface QueueMetricPoint extends PendingPoint {
  workers: Numeric
  memory_mb: Numeric
}

export type QueueChartPeriod = '24h' | '3d' | '7d' | 'all'

export interface QueueAlerts {
  items: QueueAlertRecord[]
  /** Over all pages. */
  total: number
  chart_data: QueueMetricPoint[]
  /** Today's alone. */
  daily_chart_data: PendingPoint[]
  /** One for each queue, the highest peak first. */
  today_summary: Pick<QueueAlertRecord, 'queue_name' | 'pending_count' | 'recorded_at'>[]
  available_queues: string[]
}
