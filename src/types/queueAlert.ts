import type { Numeric } from './api'

/** A record that more jobs waited in a queue than its threshold allows. */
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
  /** A time as a text, or in milliseconds since 1970. */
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
  /** The number of alerts on all pages. */
  total: number
  chart_data: QueueMetricPoint[]
  /** Only the values of today. */
  daily_chart_data: PendingPoint[]
  /** The highest value of each queue today, largest first. */
  today_summary: Pick<QueueAlertRecord, 'queue_name' | 'pending_count' | 'recorded_at'>[]
  available_queues: string[]
}
