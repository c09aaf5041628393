import { tryOnScopeDispose } from '@vueuse/core'
import { shallowRef } from 'vue'
import { answerFields, remoteAnswer } from '@/app/remoteCall'
import { messageOf } from '@/shared/answers/failures'
import { onSessionEnd } from '@/shared/loads/sessionGuard'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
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

/** What the last command came to. Who has left while it ran finds it on coming back. */
const result = shallowRef<HeldResult | null>(null)
onSessionEnd(() => (result.value = null))

/** Runs commands and holds what the last one came to. Each is busy by itself, and a refused one is a result too. */
export function useCommands() {
  tryOnScopeDispose(() => (result.value = null))

  /** Holds an answer, and says in short what it tells. */
  const hold = (done: string, otherwise: string) => (answer: { result: CommandResult }) => {
    result.value = answer.result
    return answer.result.success ? done : (['warning', otherwise] as const)
  }

  function told(error: unknown, names: Partial<CommandResult>, fallback: string): string {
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
      failed: (error, command) => told(error, { command }, 'Failed to execute command'),
      unanswered: (_, command) => holdUnknown({ command }),
      done: hold('Command executed successfully', 'Command executed with errors'),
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
      unanswered: () => holdUnknown({ label: 'Daily Market Reset' }),
      record: () => 'daily reset',
      done: hold('Daily reset completed successfully', 'Daily reset completed with errors'),
    },
  )
  return { result, run, isBusy, resetDay, isResetting }
}
