import type { CredentialKey } from '../credentialFields'

/** What somebody has to know to connect one broker. */
export interface GuideText {
  /** How the broker lets the service in. */
  auth: string
  summary: string
  staticIp: 'required'
  staticIpHint: string
  /** The session has to be renewed each trading day. */
  dailyLogin: boolean
  /** The application at the broker has to name an address to come back to. */
  needsRedirect: boolean
  before: string[]
  steps: { title: string; details: string[] }[]
  /** What to enter here, and where it is found. */
  fields: { key?: CredentialKey; label: string; source: string; optional?: boolean }[]
  sessionNote: string
  issues: { problem: string; fix: string }[]
  links: { label: string; url: string }[]
}

/** Needed with every broker. */
export const PAID_PLAN = 'A paid plan: live trading needs a connected demat account'
export const ORDER_MANAGER = 'An order manager with its static IPs. You can request one right here'
