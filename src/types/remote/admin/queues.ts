import type { MachineStats } from '../../machine'
import type { QueueAlerts, QueueChartPeriod } from '../../queueAlert'
import type { AutoScaleConfig, AutoScaleRunResult, QueueWorkload, SupervisorStep } from '../../queueWorkload'
import type { Data } from '../answers'

/** The queues of the machine that answers. If all machines were asked for, their queues are in `machines`. */
export interface WorkloadAnswer extends Partial<QueueWorkload> {
  current_machine?: string
  machines?: QueueWorkload[]
}

interface Cleared {
  workload?: QueueWorkload
  message?: string
}

type WorkersChange =
  | { clear_override: true; instances?: never; memory_mb?: never }
  | { clear_override: false; instances: number | null; memory_mb: number | null }

/** Requests about the queues of background jobs, and about the programs whose workers take the jobs. */
export interface AdminQueueMethods {
  adminQueueWorkersWorkload: (body: { data: { all_machines?: true } }) => Data<WorkloadAnswer>
  adminQueueWorkersProgramUpdate: (body: {
    data: { program_key: string; apply_supervisor: boolean } & WorkersChange
  }) => Data<{ workload?: QueueWorkload; supervisor?: SupervisorStep }>
  adminQueueWorkersQueueClear: (body: { data: { queue_name: string } }) => Data<Cleared>
  adminQueueWorkersQueueClearAll: (body: { data: Record<string, never> }) => Data<Cleared>
  adminQueueWorkerWorkloadAutoScaleConfig: () => Data<AutoScaleConfig | { config: AutoScaleConfig }>
  adminQueueWorkerWorkloadAutoScaleConfigUpdate: (body: { data: AutoScaleConfig }) => Data<{ config?: AutoScaleConfig }>
  adminQueueWorkerWorkloadAutoScaleRun: (body: { data: { dry_run: boolean } }) => Data<AutoScaleRunResult>
  adminQueueMonitorList: (body: {
    per_page: number
    page: number
    for_chart: true
    chart_period: QueueChartPeriod
    queue_name?: string
    min_pending?: number
    date_from?: string
    date_to?: string
  }) => Data<QueueAlerts>
  /** The present load of the machine that answers. */
  machineStats: () => Data<MachineStats>
}
