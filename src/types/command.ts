export interface CommandStep {
  label: string
  success: boolean
  error?: string
}

/** The result of a command. */
export interface CommandResult {
  success: boolean
  command?: string
  /** The name of several commands that run as one. */
  label?: string
  output?: string
  exitCode?: number
  error?: string
  steps?: CommandStep[]
}

/** A command that staff can run on the service. */
export interface CommandInfo {
  name: string
  description?: string | null
  /** The names of the command's options. */
  options?: string[] | null
}
