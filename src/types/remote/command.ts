import type { CommandInfo, CommandResult } from '../command'
import type { ActionAnswer } from '../api'
import type { ProjectionParams, ProjectionResult } from '../projection'
import type { Data } from './answers'

export interface CommandMethods {
  /** `command` is a whole command line with its arguments. */
  run: (body: { command: string }) => ActionAnswer
  /** If the answer has an `error`, it contains no commands. */
  listCommands: () => Data<{ commands?: CommandInfo[] | null; error?: string | null }>
  runDailyReset: () => Data<CommandResult>
  revenueProjection: (body: { data: ProjectionParams }) => Data<ProjectionResult>
  /** Starts a deployment, which goes on in the background. */
  runScript: (body: { data: { script: string } }) => Data<{ success?: boolean }>
  /** The names of `options` are sent without their dashes. */
  executeCommand: (body: { data: { command: string; options: Record<string, string> } }) => Data<CommandResult>
}
