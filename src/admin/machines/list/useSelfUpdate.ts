import { computed, ref } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { always, apiErrorMessage, failureBody } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import { usePolling } from '@/shared/loads/usePolling'
import { useAction } from '@/shared/steps/useAction'
import type { Machine, SelfUpdateAnswer } from '@/types/machine'

const NOTHING_KNOWN: SelfUpdateAnswer | null = null

/** Lets an enterprise machine take over the latest code, and follows the update until it has ended. */
export function useSelfUpdate({ key }: Machine) {
  const { data, failed, load } = useLoad<SelfUpdateAnswer | null>(
    async () => answerFields(await remoteCall('admin', 'enterpriseSelfUpdateStatus', { machine: key })),
    { initial: NOTHING_KNOWN, immediate: false, failureText: always('Failed to read self-update status') },
  )
  const status = computed<SelfUpdateAnswer | null>(() => (failed.value ? { error: failed.value } : data.value))

  const polling = usePolling(() => (status.value?.running ? load({ silent: true }) : polling.stop()), {
    every: 5_000,
    immediate: false,
  })

  /**
   * Whether the service has just told why an update didn't start. Loading the state now would take that reason away.
   */
  let isReasonShown = false
  async function follow(): Promise<boolean> {
    const isKnown = isReasonShown || (await load({ silent: true }))
    if (data.value?.running) polling.start()
    return isKnown
  }

  /** True from the yes to the question until the service has answered. */
  const isStarting = ref(false)
  const trigger = useAction(
    async ({ key: machine }: Machine) => {
      isStarting.value = true
      isReasonShown = false
      const answer = remoteCall('admin', 'triggerEnterpriseSelfUpdate', { machine }, { timeout: 120_000 })
      return answerFields(await answer.finally(() => (isStarting.value = false)))
    },
    {
      ask: ({ name }) => ({
        title: 'Self Update',
        message: `Pull the latest code and re-run the deploy script on ${name}? The app may restart briefly.`,
        ok: 'Self Update',
      }),
      record: () => `machine ${key}`,
      done: ({ running, error }, { name }) =>
        running
          ? ['positive', `Self-update started on ${name}`, { timeout: 3000 }]
          : ['negative', error || 'Self-update did not start'],
      failed: (error) =>
        failureBody(error)?.errors?.machine?.[0] ?? apiErrorMessage(error, 'Failed to trigger self-update'),
      then(answer) {
        failed.value = null
        data.value = answer
        isReasonShown = !answer.running
      },
      shows: follow,
    },
  )

  return { status, trigger, isUpdating: computed(() => Boolean(status.value?.running) || isStarting.value) }
}
