/** What a system operation or a test message came to. */
export interface TroubleshootResult {
  success: boolean
  message?: string
  /** Names of channels, or an object that has them as its keys. */
  sent_to_channels?: string[] | Record<string, unknown> | null
  output?: string | null
  error_output?: string | null
}

/** A mail that can be sent as a sample. */
export interface PreviewTemplate {
  label: string
  /** Names it in requests. */
  view: string
  description?: string
}

/** A feature that the service switches on and off. */
export interface FeatureFlagRecord {
  key: string
  /** For everyone. */
  value: boolean
  /** For those who try new things. */
  beta_value: boolean
  description?: string | null
}
