import { computed, ref, watch } from 'vue'
import { answerRows, remoteCall } from '@/app/remoteCall'
import { hasUnknownOutcome, logFailure } from '@/shared/answers/failures'
import { readFirst } from '@/shared/forms/changes'
import { sessionGuard } from '@/shared/loads/sessionGuard'
import { useLoad } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import type { BrokerProvider } from '@/types/broker'

async function fetchBrokers(): Promise<BrokerProvider[]> {
  return answerRows(await remoteCall('broker', 'brokerList', {}, { keepsSession: true }))
}

/** The brokers at which the user has an account. An answer is sent by itself, or kept until all are saved together. */
export function useBrokerSurvey() {
  const { data: brokers, loading, failed, load } = useLoad(fetchBrokers, { initial: [], immediate: false })
  /** The brokers that the service holds as chosen. `chosen` holds those that the screen shows as chosen. */
  const stored = ref(new Set<string>())
  const chosen = ref(new Set<string>())
  const pending = ref(new Set<string>())
  const count = computed(() => brokers.value.filter(({ slug }) => chosen.value.has(slug)).length)
  const hasChanged = (slug: string) => stored.value.has(slug) !== chosen.value.has(slug)

  // Answers that have not been sent yet outlast a refresh.
  watch(
    brokers,
    (listed) => {
      const shownAsChosen = listed.filter(({ slug, selected }) =>
        hasChanged(slug) ? chosen.value.has(slug) : selected,
      )
      const chosenAtService = listed.filter(({ selected }) => selected)
      stored.value = new Set(chosenAtService.map(({ slug }) => slug))
      chosen.value = new Set(shownAsChosen.map(({ slug }) => slug))
    },
    { flush: 'sync' },
  )

  async function loadBrokers(): Promise<void> {
    if (!(await load()) && failed.value !== null) notify('negative', 'Failed to load brokers')
  }

  function set(answers: Set<string>, slug: string, isOn: boolean): void {
    if (isOn) answers.add(slug)
    else answers.delete(slug)
  }
  const choose = (slug: string, isOn: boolean) => set(chosen.value, slug, isOn)

  /** Sends the answer for one broker. If that fails, the former answer is shown again. */
  async function send({ slug, name }: BrokerProvider): Promise<boolean> {
    const isSameSession = sessionGuard()
    const isOn = chosen.value.has(slug)
    pending.value.add(slug)
    try {
      const present = (await readFirst(fetchBrokers())).find((broker) => broker.slug === slug)
      // The request only turns the stored answer round: if another device has given the same answer already, it would
      // be undone.
      if (Boolean(present?.selected) !== isOn) {
        await remoteCall('broker', 'toggleSelection', { broker_slug: slug }, { keepsSession: true })
      }
      if (isSameSession()) set(stored.value, slug, isOn)
      return isSameSession()
    } catch (error) {
      logFailure(error)
      if (!isSameSession()) return false
      choose(slug, !isOn)
      notify('negative', `Failed to update ${name}`)
      // The answer may have been stored all the same, and the next request would undo it.
      if (hasUnknownOutcome(error)) void load({ silent: true })
      return false
    } finally {
      pending.value.delete(slug)
    }
  }

  /** Sends the changed answers one after the other, up to the first failure. */
  async function sendAll(): Promise<boolean> {
    for (const broker of brokers.value.filter(({ slug }) => hasChanged(slug))) {
      if (!(await send(broker))) return false
    }
    return true
  }

  return { brokers, loading, failed, loadBrokers, chosen, choose, count, pending, send, sendAll }
}
