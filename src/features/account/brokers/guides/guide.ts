import type { CredentialKey } from '../credentialFields'

/** All that a user has to know to connect a broker. */
export interface GuideText {
  /** How the broker lets the service in, as "Neo Trade API — TOTP + MPIN". */
  auth: string
  summary: string
  staticIp: 'required'
  staticIpHint: string
  /** Whether the session has to be renewed each trading day. */
  dailyLogin: boolean
  /** Whether the app that the user creates at the broker has to name an address to come back to. */
  needsRedirect: boolean
  before: string[]
  steps: { title: string; details: string[] }[]
  /** The values to enter here, and where the broker shows each of them. */
  fields: { key?: CredentialKey; label: string; source: string; optional?: boolean }[]
  sessionNote: string
  issues: { problem: string; fix: string }[]
  links: { label: string; url: string }[]
}

/** Requirements that all brokers share. */
export const PAID_PLAN = 'A paid plan: live trading needs a connected demat account'
export const ORDER_MANAGER = 'An order manager with its static IPs. You can request one right here'
