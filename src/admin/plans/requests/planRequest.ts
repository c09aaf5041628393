import type { PlanUpgradeRequest } from '@/types/planRequest'
import type { Tone } from '@/shared/formats/tones'

export const STATUSES: Partial<Record<string, { label: string; tone: Tone }>> = {
  pending: { label: 'Pending', tone: 'warn' },
  approved: { label: 'Approved', tone: 'profit' },
  rejected: { label: 'Rejected', tone: 'loss' },
}

/** A request as the screen shows it, whichever form the service has sent it in. */
export interface PlanRequest {
  id: number
  userId: number
  userName?: string
  currentPlan?: string
  requestedPlan: string
  status: string
  paymentMethod?: string
  paymentReference?: string
  userNote?: string
  adminNote?: string
  /** Times are shown as the service writes them. */
  createdAt: string
  decidedAt?: string
  decidedBy?: string
}

export const toPlanRequest = (row: PlanUpgradeRequest): PlanRequest => ({
  id: row.id ?? 0,
  userId: row.user?.id ?? row.user_id ?? 0,
  userName: row.user?.name || row.user_name || undefined,
  currentPlan: row.current_plan?.name || row.current_plan_name || undefined,
  requestedPlan: row.requested_plan?.name || row.requested_plan_name || 'Unknown',
  status: row.status || 'pending',
  paymentMethod: row.payment_method?.toUpperCase(),
  paymentReference: row.payment_reference ?? undefined,
  userNote: row.user_note ?? undefined,
  adminNote: row.admin_note ?? undefined,
  createdAt: row.created_at ?? '',
  decidedAt: row.approved_at ?? undefined,
  decidedBy: row.approved_by_user?.name,
})

export interface Decision {
  name: 'Approve' | 'Reject'
  title: string
  method: 'approvePlanUpgradeRequest' | 'rejectPlanUpgradeRequest'
  color: 'positive' | 'negative'
  notice: readonly ['positive' | 'info', string]
}

export const APPROVE: Decision = {
  name: 'Approve',
  title: 'Approve Plan Upgrade',
  method: 'approvePlanUpgradeRequest',
  color: 'positive',
  notice: ['positive', 'Plan upgrade request approved and user upgraded'],
}

export const REJECT: Decision = {
  name: 'Reject',
  title: 'Reject Plan Upgrade',
  method: 'rejectPlanUpgradeRequest',
  color: 'negative',
  notice: ['info', 'Plan upgrade request rejected'],
}
