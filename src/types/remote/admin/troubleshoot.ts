/*
 * Types the staff's tools for running system operations, sending test mails and announcements,
 * switching features and replacing strategies. The system operations share one signature, and the
 * other calls are declared one by one.
 */
import type { Strategy } from '../../bot'
import type { FeatureFlagRecord, PreviewTemplate, TroubleshootResult } from '../../troubleshoot'
import type { Data } from '../answers'

/**
 * `Record<string, never>` allows no entries, so `data` is sent as an empty object.
 */
type Operation = (body: { data: Record<string, never> }) => Data<TroubleshootResult>
type Announcement = (body: { data: { message?: string } }) => Data<TroubleshootResult>

/**
 * A name added here becomes a required method of `TroubleshootMethods`, through the `Record` that
 * it extends.
 */
export type SystemOperation =
  | 'clearSystemCache'
  | 'recacheSystem'
  | 'rebuildFrontend'
  | 'supervisorStart'
  | 'supervisorStop'
  | 'supervisorRestart'
  | 'cronRestart'
  | 'generateMarketBlog'

/** Requests for the staff's troubleshooting: system operations, test messages and switches of features. */
export interface TroubleshootMethods extends Record<SystemOperation, Operation> {
  getStrategies: () => Data<{ strategies?: Strategy[] | null }>
  getEmailTemplates: () => Data<{ templates?: PreviewTemplate[] | null }>
  getFeatureFlags: () => Data<{ flags?: FeatureFlagRecord[] | null }>
  /**
   * `field` says whether the new `value` is for the flag's `value` or its `beta_value`.
   */
  toggleFeatureFlag: (body: {
    data: { key: string; value: boolean; field: 'value' | 'beta_value'; notify_users: boolean }
  }) => Data<{ notified_users?: number }>
  sendPreviewEmail: (body: { data: { email: string } }) => Data<TroubleshootResult>
  sendEmailPreview: (body: { data: { email: string; template: string } }) => Data<TroubleshootResult>
  sendAllTelegram: Announcement
  sendAllDiscord: Announcement
  bulkChangeStrategy: (body: {
    data: { old_strategy_id: number; new_strategy_id: number }
  }) => Data<{ message?: string }>
}
