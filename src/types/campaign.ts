import type { Numeric } from './api'

/** A message to many, and when it goes out. */
export interface CampaignForm {
  name: string
  subject: string
  /** How the body is given. */
  content_type: 'blade_view' | 'raw_html' | 'raw_text' | 'mailable'
  /** Names one of the service's templates. */
  blade_view: string | null
  content: string
  channel: 'email' | 'telegram' | 'both'
  target_type: string
  /** Chosen one by one. */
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

/** As the service keeps it: what is empty may be missing. */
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

/** What became of a campaign for one recipient on one channel. */
export interface CampaignLog {
  id: number
  user?: { name?: string | null; email?: string | null } | null
  user_id: number
  channel: string
  /** "sent", "pending", or why it was not. */
  status: string
  sent_at?: string | null
  error_message?: string | null
  created_at?: string | null
}

export interface CampaignPreview {
  html?: string
  subject?: string
}
