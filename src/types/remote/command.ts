import type { CommandInfo, CommandResult } from '../command'
import type { ActionAnswer } from '../api'
import type { ProjectionParams, ProjectionResult } from '../projection'
import type { Data } from './answers'

export interface CommandMethods {
  /** A whole line, with its arguments. */
  run: (body: { command: string }) => ActionAnswer
  /** An answer with an `error` holds no commands. */
  listCommands: () => Data<{ commands?: CommandInfo[] | null; error?: string | null }>
  runDailyReset: () => Data<CommandResult>
  revenueProjection: (body: { data: ProjectionParams }) => Data<ProjectionResult>
  /** Begins a deployment in the background. */
  runScript: (body: { data: { script: string } }) => Data<{ success?: boolean }>
  /** Options are named without their dashes. */
  executeCommand: (body: { data: { command: string; options: Record<string, string> } }) => Data<CommandResult>
}
