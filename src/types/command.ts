export interface CommandStep {
  label: string
  success: boolean
  error?: string
}

/** What a command of the service came to. */
export interface CommandResult {
  success: boolean
  command?: string
  /** What several commands run as one are called. */
  label?: string
  output?: string
  exitCode?: number
  error?: string
  steps?: CommandStep[]
}

/** A command that the service offers. */
export interface CommandInfo {
  name: string
  description?: string | null
  /** Names of its options. */
  options?: string[] | null
}
