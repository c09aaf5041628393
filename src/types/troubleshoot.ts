/** The result of a system operation or a test message. */
export interface TroubleshootResult {
  success: boolean
  message?: string
  /** The names of the channels, either as a list or as the keys of an object. */
  sent_to_channels?: string[] | Record<string, unknown> | null
  output?: string | null
  error_output?: string | null
}

/** A mail of which staff can send themselves a sample. */
export interface PreviewTemplate {
  label: string
  /** The template's name in requests. */
  view: string
  description?: string
}

/** A feature that staff can switch on and off. */
export interface FeatureFlagRecord {
  key: string
  /** Whether the feature is on for all users. */
  value: boolean
  /** Whether the feature is on for beta users. */
  beta_value: boolean
  description?: string | null
}
