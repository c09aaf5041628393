import type { Numeric } from './api'

/** A message to many users, and the times at which it is sent. */
export interface CampaignForm {
  name: string
  subject: string
  /** The form in which the body is written. */
  content_type: 'blade_view' | 'raw_html' | 'raw_text' | 'mailable'
  /** The name of one of the service's templates. */
  blade_view: string | null
  content: string
  channel: 'email' | 'telegram' | 'both'
  target_type: string
  /** The recipients, if they are chosen one by one. */
  user_ids: number[]
  schedule_type: 'once' | 'interval' | 'hourly' | 'daily' | 'weekly' | 'monthly' | 'custom'
  scheduled_at: string | null
  schedule_cron: string | null
  interval_value: Numeric | null
  interval_unit: 'minutes' | 'hours' | 'days'
  /** "draft", "scheduled", "active", "paused", "completed" or "cancelled". */
  status: string
}

export interface EligibleUser {
  id: number
  name?: string | null
  email?: string | null
}

/** A campaign as the service stores it. Fields without a value may be missing. */
export type Campaign = { [Name in keyof CampaignForm]?: CampaignForm[Name] | null } & {
  id: number
  users?: EligibleUser[] | null
  creator?: { name?: string | null } | null
}

export interface CampaignTemplate {
  label?: string
  value?: string
  name?: string
  key?: string
  description?: string | null
}

/** The delivery of a campaign to one recipient on one channel. */
export interface CampaignLog {
  id: number
  user?: { name?: string | null; email?: string | null } | null
  user_id: number
  channel: string
  /** "sent", "pending", or the reason why it was not sent. */
  status: string
  sent_at?: string | null
  error_message?: string | null
  created_at?: string | null
}

export interface CampaignPreview {
  html?: string
  subject?: string
}
