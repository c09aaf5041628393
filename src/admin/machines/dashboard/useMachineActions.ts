import { computed } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { failureBody, failureStatus, logFailure } from '@/shared/answers/failures'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import type { Question } from '@/shared/steps/confirmAction'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
import type { ActionAnswer } from '@/types/api'
import type { QueueSource } from '@/types/machineDashboard'
import type { QueueRow } from '@/types/queueWorkload'
import type { Data } from '@/types/remote/answers'
import { executeCommand } from '../../operations/widgets/commands'
import { queueName } from './figures'

/** A task that the server does by itself: one of its commands, or a script that goes on in the background. */
export interface ServerTask {
  kind: 'command' | 'script'
  /** The task's name on the server. */
  id: string
  label: string
  /** The colour of the task's button and of the button that confirms it. Unset for a task that does no harm. */
  color?: string
}

const PATIENCE = { timeout: 120_000 }

/** A refusal by the service is an outcome too; only a failed request throws. */
async function outcomeOf(request: Promise<Data<ActionAnswer>>): Promise<ActionAnswer> {
  try {
    return answerFields(await request)
  } catch (error) {
    if (failureStatus(error) !== 200) throw error
    return { success: false, message: failureBody(error)?.message }
  }
}

interface Outcome {
  isDone: boolean
  text: string
}

async function carryOut(
  request: Promise<Data<ActionAnswer>>,
  texts: { done: string; refused: string },
  tellsReason = true,
): Promise<Outcome> {
  const { success, message } = await outcomeOf(request)
  const isDone = success === true
  const reason = tellsReason ? message : undefined
  return { isDone, text: reason || (isDone ? texts.done : texts.refused) }
}

const notice = ({ isDone, text }: Outcome) => [isDone ? 'positive' : 'warning', text] as const

const TASKS = {
  command: {
    start: (name: string) => executeCommand(name),
    warning: '',
    done: 'executed successfully',
    refused: 'executed with errors',
    failed: 'Failed to execute',
  },
  script: {
    start: (name: string) => remoteCall('command', 'runScript', { data: { script: name } }, PATIENCE),
    warning: ' This will restart services and may take a few minutes.',
    done: 'started in background',
    refused: 'failed to start',
    failed: 'Failed to run',
  },
}

/**
 * The question before the next try after a task got no answer. The usual question stays in it, as it names the task.
 */
function questionAgain(usual: string | Question = ''): Question {
  const question = typeof usual === 'string' ? { message: usual } : usual
  return {
    ...question,
    title: 'Try again?',
    message: `The last try got no answer and may have been carried out all the same. ${question.message}`,
    ok: 'Do it again',
    danger: true,
  }
}

const flushQueue = (source: QueueSource, queue: string) =>
  remoteCall('admin', 'adminMachineDashboardFlushQueue', { data: { source, queue_name: queue } }, PATIENCE)

/** What staff do to the server and its queues. `load` loads the dashboard anew once a step has changed a queue. */
export function useMachineActions(load: () => Promise<boolean>) {
  const follow = { done: notice, shows: load }

  const run = useAction(
    ({ kind, id, label }: ServerTask) => {
      const { start, done, refused } = TASKS[kind]
      return carryOut(start(id), { done: `${label} ${done}`, refused: `${label} ${refused}` }, false)
    },
    {
      ask: ({ kind, label, color }) => ({
        title: 'Confirm Action',
        message: `Run "${label}"?${TASKS[kind].warning}`,
        ok: 'Run',
        ...(color && { color, danger: true }),
      }),
      done: notice,
      failed: (error, { kind, label }) => failureBody(error)?.message || `${TASKS[kind].failed} ${label}`,
      unsure: { text: UNKNOWN_OUTCOME, again: questionAgain },
    },
  )

  const flush = useAction(
    ({ source, queue }: { id: string; source: QueueSource; queue: string }) =>
      carryOut(flushQueue(source, queue), {
        done: `Queue flushed on ${source}`,
        refused: `Failed to flush queue on ${source}`,
      }),
    {
      failed: (error, { source }) => failureBody(error)?.message || `Failed to flush queue on ${source}`,
      ...follow,
    },
  )

  const flushAll = useAction(
    async (source: QueueSource, rows: readonly QueueRow[]) => {
      const sameSession = sessionGuard()
      const failed: string[] = []
      const names = rows.map(queueName).filter(Boolean)
      for (const name of names) {
        if (!sameSession()) break
        const { success } = await outcomeOf(flushQueue(source, name)).catch((error: unknown) => {
          logFailure(error)
          return { success: false }
        })
        if (success !== true) failed.push(name)
      }
      const flushed = names.length - failed.length
      const isDone = !failed.length
      return {
        isDone,
        text: isDone
          ? `All ${flushed} queue(s) flushed on ${source}`
          : `Flushed ${flushed} queue(s), ${failed.length} failed on ${source}: ${failed.join(', ')}`,
      }
    },
    {
      ask: (source, rows) => ({
        title: `Flush All Queues — ${source.toUpperCase()}`,
        message: `Flush all ${rows.length} queue(s) on ${source.toUpperCase()}? This cannot be undone.`,
        ok: 'Flush All',
        danger: true,
      }),
      ...follow,
    },
  )

  const reload = useAction(
    (source: QueueSource) =>
      carryOut(remoteCall('admin', 'adminMachineDashboardReloadSupervisor', { data: { source } }, PATIENCE), {
        done: `Supervisor reloaded on ${source}`,
        refused: `Failed to reload supervisor on ${source}`,
      }),
    {
      ask: (source) => ({
        title: 'Confirm Reload',
        message: `Reload supervisor configuration on ${source.toUpperCase()}?`,
        ok: 'Reload',
      }),
      failed: (error, source) => failureBody(error)?.message || `Failed to reload supervisor on ${source}`,
      ...follow,
    },
  )

  const executing = computed(() => [run, flush, flushAll, reload].some(({ busy }) => busy.value))
  return { run, flush, flushAll, reload, executing }
}
