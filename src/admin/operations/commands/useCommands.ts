import { shallowRef } from 'vue'
import { answerFields, remoteAnswer } from '@/app/remoteCall'
import { hasUnknownOutcome, messageOf } from '@/shared/failures'
import { notify } from '@/shared/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/useAction'
import type { CommandResult } from '@/types/command'
import { executeCommand } from '../widgets/commands'

const PATIENCE = 10 * 60_000

/** What became of a command. One without an answer may have been run all the same. */
export type HeldResult = CommandResult & { isUnanswered?: boolean }

/** A refusal holds a result too, or at least its reason. */
async function resultOf(request: Promise<unknown>): Promise<{ result: CommandResult }> {
  const { message, ...told } = answerFields<CommandResult & { message: string }>(await request)
  return { result: { success: false, error: message, ...told } }
}

/** Runs commands and holds what the last one came to. Each is busy by itself, and a refused one is a result too. */
export function useCommands() {
  const result = shallowRef<HeldResult | null>(null)

  function hold(answer: CommandResult, done: string, otherwise: string): void {
    result.value = answer
    if (answer.success) notify('positive', done)
    else notify('warning', otherwise)
  }

  function told(error: unknown, names: Partial<CommandResult>, fallback: string): string {
    const isUnanswered = hasUnknownOutcome(error)
    const text = isUnanswered ? UNKNOWN_OUTCOME : messageOf(error, fallback)
    result.value = { success: false, ...names, error: text, isUnanswered }
    return text
  }

  const { run, isBusy } = useAction(
    (command: string, options: Record<string, string>) => {
      result.value = null
      return resultOf(executeCommand(command, options))
    },
    {
      failed: (error, command) => told(error, { command }, 'Failed to execute command'),
      then: (answer) => hold(answer.result, 'Command executed successfully', 'Command executed with errors'),
    },
  )

  const { run: resetDay, busy: isResetting } = useAction(
    () => {
      result.value = null
      return resultOf(remoteAnswer('command', 'runDailyReset', {}, { timeout: PATIENCE }))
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
      then: (answer) => hold(answer.result, 'Daily reset completed successfully', 'Daily reset completed with errors'),
    },
  )
  return { result, run, isBusy, resetDay, isResetting }
}
