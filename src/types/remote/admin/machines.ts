/*
 * Types the calls that update machines, allot users to them and watch or control their queues. The
 * calls for updates and allotment name the machine at the top level of the body, while the
 * dashboard's calls wrap their arguments, if they take some, in `data`. Results come in the
 * answer's `data`, which can be null or absent.
 */
import type { AllottedUsers } from '../../allotment'
import type { ActionAnswer } from '../../api'
import type { SelfUpdateAnswer } from '../../machine'
import type { MachineDashboardHistory, MachineDashboardSnapshot, QueueSource } from '../../machineDashboard'
import type { Data } from '../answers'

/** Requests of the staff about the service's machines, which are named by their keys. */
export interface AdminMachineMethods {
  triggerEnterpriseSelfUpdate: (body: { machine: string }) => Data<SelfUpdateAnswer>
  enterpriseSelfUpdateStatus: (body: { machine: string }) => Data<SelfUpdateAnswer>
  listEnterpriseAllottedUsers: (body: { machine: string }) => Data<AllottedUsers>
  /**
   * The user can be named by email or by number, whereas ending the allotment takes the number.
   */
  enterpriseAllotUser: (body: { machine: string; email?: string; user_id?: number }) => Data<ActionAnswer>
  enterpriseDisAllotUser: (body: { machine: string; user_id: number }) => Data<ActionAnswer>
  adminMachineDashboard: () => Data<MachineDashboardSnapshot>
  adminMachineDashboardHistory: (body: { data: { hours: number } }) => Data<MachineDashboardHistory>
  adminMachineDashboardFlushQueue: (body: { data: { source: QueueSource; queue_name: string } }) => Data<ActionAnswer>
  adminMachineDashboardReloadSupervisor: (body: { data: { source: QueueSource } }) => Data<ActionAnswer>
  adminMachineDashboardLog: (body: {
    data: { source: QueueSource; program_name: string; lines: number }
  }) => Data<{ log?: string }>
}
