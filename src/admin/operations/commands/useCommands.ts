import { shallowRef } from 'vue'
import { answerData, remoteAnswer } from '@/app/remoteCall'
import { hasUnknownOutcome } from '@/shared/failures'
import { notify } from '@/shared/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/useAction'
import type { CommandResult } from '@/types/command'
import { executeCommand } from '../widgets/commands'

const PATIENCE = 10 * 60_000

const reasonOf = (error: unknown, fallback: string) => (error instanceof Error && error.message) || fallback

/** Runs commands and holds what the last one came to. Each is busy by itself, and a refused one is a result too. */
export function useCommands() {
  const result = shallowRef<CommandResult | null>(null)

  function hold(answer: CommandResult | undefined, done: string, otherwise: string): void {
    result.value = answer ?? { success: false, error: 'The answer tells nothing of the command.' }
    if (result.value.success) notify('positive', done)
    else notify('warning', otherwise)
  }

  /** Whether a command without an answer was run, nobody knows. */
  function told(error: unknown, names: Partial<CommandResult>, fallback: string): string {
    const text = hasUnknownOutcome(error) ? UNKNOWN_OUTCOME : reasonOf(error, fallback)
    result.value = { success: false, ...names, error: text }
    return text
  }

  const { run, isBusy } = useAction(
    (command: string, options: Record<string, string>) => {
      result.value = null
      return executeCommand(command, options)
    },
    {
      failed: (error, command) => told(error, { command }, 'Failed to execute command'),
      then: (answer) => hold(answerData(answer), 'Command executed successfully', 'Command executed with errors'),
    },
  )

  const { run: resetDay, busy: isResetting } = useAction(
    () => {
      result.value = null
      return remoteAnswer('command', 'runDailyReset', {}, { timeout: PATIENCE })
    },
    {
      ask: {
        title: 'Daily Market Reset',
        message:
          'This will run three operations in sequence:\n1. Reset today trades\n2. Reset peak data\n3. Remove safe-mode bots',
        ok: 'Run Reset',
        danger: true,
      },
      failed: (error) => told(error, { label: 'Daily Market Reset' }, 'Failed to run daily reset'),
      then: (answer) =>
        hold(answerData(answer), 'Daily reset completed successfully', 'Daily reset completed with errors'),
    },
  )
  return { result, run, isBusy, resetDay, isResetting }
}
