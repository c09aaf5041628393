import { tryOnScopeDispose } from '@vueuse/core'
import { shallowRef } from 'vue'
import { answerFields, remoteAnswer } from '@/app/remoteCall'
import { messageOf } from '@/shared/answers/failures'
import { onSessionEnd } from '@/shared/loads/sessionGuard'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
import type { CommandResult } from '@/types/command'
import type { Data } from '@/types/remote/answers'
import { executeCommand } from '../widgets/commands'

const PATIENCE = 10 * 60_000

/** The result of a command. A command without an answer may have been run all the same. */
export type HeldResult = CommandResult & { isUnanswered?: boolean }

/** Reads the result in an answer. A refusal holds a result too, or at least its reason. */
async function resultOf(
  request: Promise<Data<CommandResult & { message?: string }>>,
): Promise<{ result: CommandResult }> {
  const { message, ...told } = answerFields(await request)
  return { result: { success: false, error: message, ...told } }
}

/** The result of the last command. Somebody who left while the command ran finds it on coming back. */
const result = shallowRef<HeldResult | null>(null)
onSessionEnd(() => (result.value = null))

/** Runs commands and keeps the result of the last one. Each command is busy by itself. */
export function useCommands() {
  tryOnScopeDispose(() => (result.value = null))

  /** Keeps the result in an answer, and returns the notice that sums it up. */
  const holdResult = (done: string, otherwise: string) => (answer: { result: CommandResult }) => {
    result.value = answer.result
    return answer.result.success ? done : (['warning', otherwise] as const)
  }

  function holdFailure(error: unknown, names: Partial<CommandResult>, fallback: string): string {
    const text = messageOf(error, fallback)
    result.value = { success: false, ...names, error: text }
    return text
  }

  function holdUnknown(names: Partial<CommandResult>): void {
    result.value = { success: false, ...names, error: UNKNOWN_OUTCOME, isUnanswered: true }
  }

  const { run, isBusy } = useAction(
    (command: string, options: Record<string, string>) => {
      result.value = null
      return resultOf(executeCommand(command, options))
    },
    {
      failed: (error, command) => holdFailure(error, { command }, 'Failed to execute command'),
      unanswered: (_, command) => holdUnknown({ command }),
      done: holdResult('Command executed successfully', 'Command executed with errors'),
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
      failed: (error) => holdFailure(error, { label: 'Daily Market Reset' }, 'Failed to run daily reset'),
      unanswered: () => holdUnknown({ label: 'Daily Market Reset' }),
      record: () => 'daily reset',
      done: holdResult('Daily reset completed successfully', 'Daily reset completed with errors'),
    },
  )
  return { result, run, isBusy, resetDay, isResetting }
}
