import { answerData, remoteCall } from '@/app/remoteCall'
import { useLoad } from '@/shared/useLoad'
import { readWorkloads, withAnswer } from './workload'

export const fetchWorkloads = async () =>
  readWorkloads(
    answerData<unknown>(await remoteCall('admin', 'adminQueueWorkersWorkload', { data: { all_machines: true } })),
  )

/** The queues of all machines. */
export function useQueueWorkload() {
  const { data, loading, failed, load } = useLoad(fetchWorkloads, {
    initial: { current: '', machines: [] },
    report: 'notice',
    failureText: () => 'Could not load queue workers',
  })

  /** Shows what an action's answer tells; a load under way may know less, and is begun anew. */
  function take(answer: unknown): void {
    data.value = withAnswer(data.value, answer)
    if (loading.value) void load()
  }

  return { workloads: data, loading, failed, load, take }
}

export type QueueWorkloads = ReturnType<typeof useQueueWorkload>
