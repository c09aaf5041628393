import { answerData, remoteCall } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import { readWorkloads, withAnswer } from './workload'

export const fetchWorkloads = async () =>
  readWorkloads(
    answerData<unknown>(await remoteCall('admin', 'adminQueueWorkersWorkload', { data: { all_machines: true } })),
  )

/** Loads the queues of all machines. */
export function useQueueWorkload() {
  const { data, loading, failed, load } = useLoad(fetchWorkloads, {
    initial: { current: '', machines: [] },
    report: 'notice',
    failureText: always('Could not load queue workers'),
  })

  /** Shows the queues that an action's answer holds, before the list has loaded anew. */
  const take = (answer: unknown) => (data.value = withAnswer(data.value, answer))

  return { workloads: data, loading, failed, load, take }
}

export type QueueWorkloads = ReturnType<typeof useQueueWorkload>
