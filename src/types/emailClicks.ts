import type { Numeric } from './api'

/** Clicks on the links in the service's mails, counted by day, hour, campaign and link. */
export interface EmailClickStats {
  summary: ClickSummary
  daily_trend: ClickDay[]
  hourly_trend: { hour: number; clicks: number }[]
  campaigns: ClickedCampaign[]
  top_users: ClickingUser[]
  recent: EmailClick[]
}

interface ClickSummary {
  /** Of all time. */
  total: number
  /** Of all time. */
  unique_users: number
  /** Of all time. */
  campaigns: number
  period: number
  period_unique_users: number
  /** The change from the period before. Null if that had no clicks. */
  change_percent: Numeric | null
  today: number
  /** Since Monday. */
  this_week: number
  this_month: number
}

export interface ClickDay {
  /** Year-month-day. */
  date?: string | null
  clicks: number
  users: number
}

export interface ClickedCampaign {
  key: string
  name: string
  clicks: number
  /** In percent of all clicks. */
  share: number
  users: number
  /** The number of mails. 0 or null when it isn't known. */
  sent: number | null
  recipients: number | null
  /** The percentage of recipients who clicked. */
  click_rate: number | null
  last_clicked_at: string | null
  actions: ClickedLink[]
}

export interface ClickedLink {
  action: string
  name: string
  clicks: number
  users: number
}

export interface ClickingUser {
  user_id: number
  name: string | null
  email: string | null
  clicks: number
  /** The number of different links that the user has clicked. */
  actions: number
  last_clicked_at: string | null
}

export interface EmailClick {
  id: number
  occurred_at: string
  user_name: string | null
  user_email: string | null
  campaign_name: string
  action_name: string
  target_url?: string | null
  user_agent?: string | null
}
