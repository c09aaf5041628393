import { answerFields, remoteCall } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { useAction } from '@/shared/steps/useAction'
import type { QueueWorkload } from '@/types/queueWorkload'
import type { QueueWorkloads } from './useQueueWorkload'

interface Cleared {
  workload?: QueueWorkload
  message?: string
}

/** Removes the jobs of one queue or of all queues. */
export function useQueueClearing({ take, load }: QueueWorkloads) {
  const follow = { then: ({ workload }: Cleared) => take(workload), shows: load }

  const one = useAction(
    async (queue: string) =>
      answerFields(await remoteCall('admin', 'adminQueueWorkersQueueClear', { data: { queue_name: queue } })),
    {
      ask: (queue) => ({
        title: 'Clear queue',
        message: `Are you sure you want to clear all jobs from queue '${queue}'?`,
        ok: 'Clear',
        danger: true,
      }),
      done: ({ message }, queue) => message || `Queue '${queue}' cleared.`,
      failed: (_, queue) => `Failed to clear queue '${queue}'.`,
      ...follow,
    },
  )

  const all = useAction(
    async () => answerFields(await remoteCall('admin', 'adminQueueWorkersQueueClearAll', { data: {} })),
    {
      ask: {
        title: 'Clear all queues',
        message: 'Are you sure you want to clear all jobs from every queue?',
        ok: 'Clear all',
        danger: true,
      },
      done: ({ message }) => message || 'All queues cleared.',
      failed: always('Failed to clear all queues.'),
      ...follow,
    },
  )
  return { one, all }
}
