import { computed, watch } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { apiErrorMessage, failureStatus } from '@/shared/answers/failures'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import { requestOrderManager } from '@/stores/demateAccounts'
import type { SetupPreview } from '@/types/demateAccount'

const emptyPreview = (broker: string): SetupPreview => ({
  redirectUrl: null,
  broker,
  hasAccount: false,
  orderManagerIps: [],
  hasOrderManager: false,
})

function readPreview(broker: string, answer?: Partial<SetupPreview> | null): SetupPreview {
  return {
    redirectUrl: answer?.redirectUrl ?? null,
    broker: answer?.broker ?? broker,
    hasAccount: answer?.hasAccount === true,
    orderManagerIps: Array.isArray(answer?.orderManagerIps) ? answer.orderManagerIps : [],
    hasOrderManager: answer?.hasOrderManager === true,
  }
}

async function fetchPreview(broker: string, id?: number): Promise<SetupPreview> {
  const data = id === undefined ? { broker } : { broker, id }
  return readPreview(broker, (await remoteCall('demateAccount', 'redirectUrlPreview', { data })).data)
}

/**
 * Loads what the user has to register at a broker, for an account or for a first connection, again whenever the broker
 * or the account changes. With `asksOnce`, a broker that is shown again is not asked for again, except by `refresh`.
 */
export function useBrokerSetup(
  broker: () => string,
  account: () => number | undefined,
  { asksOnce = false }: { asksOnce?: boolean } = {},
) {
  const subject = computed(() => `${broker()} ${account() ?? ''}`)
  const known = new Map<string, SetupPreview>()

  const { data, loading, failed, load } = useLoad(
    async () => {
      const asked = subject.value
      const preview = known.get(asked) ?? (await fetchPreview(broker(), account()))
      if (asksOnce) known.set(asked, preview)
      return { subject: asked, preview }
    },
    {
      initial: { subject: '', preview: emptyPreview('') },
      immediate: false,
      onFailure: 'empty',
      label: 'Failed to load broker setup details',
    },
  )
  const isTold = computed(() => data.value.subject === subject.value)
  const preview = computed(() => (isTold.value ? data.value.preview : emptyPreview(broker())))

  watch(subject, () => broker() && load(), { immediate: true })

  function refresh(): Promise<boolean> {
    known.delete(subject.value)
    return load()
  }

  const { run: request, busy: requesting } = useAction(
    () => {
      const id = account()
      return requestOrderManager({ data: id === undefined ? {} : { id } })
    },
    {
      done: 'Order manager request submitted. Our team will review it shortly.',
      timeout: 5000,
      failed: (error) =>
        apiErrorMessage(
          error,
          failureStatus(error) === 200 ? 'Failed to submit request' : 'Failed to submit request. Please try again.',
        ),
      shows: refresh,
      record: () => 'order manager request',
    },
  )

  return {
    preview,
    /** A refresh leaves the details on the screen until the new ones are there. */
    loading: computed(() => loading.value && !isTold.value),
    failed,
    refresh,
    request,
    requesting,
  }
}
