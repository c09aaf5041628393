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

/** At which brokers the user has an account. An answer is sent by itself, or kept until all are saved together. */
export function useBrokerSurvey() {
  const { data: brokers, loading, failed, load } = useLoad(fetchBrokers, { initial: [], immediate: false })
  /** The answers as the service has them, and as they are shown. */
  const told = ref(new Set<string>())
  const chosen = ref(new Set<string>())
  const pending = ref(new Set<string>())
  const count = computed(() => brokers.value.filter(({ slug }) => chosen.value.has(slug)).length)
  const hasChanged = (slug: string) => told.value.has(slug) !== chosen.value.has(slug)

  // What has not been sent yet outlives a refresh.
  watch(
    brokers,
    (listed) => {
      const unsent = new Map(
        listed.filter(({ slug }) => hasChanged(slug)).map(({ slug }) => [slug, chosen.value.has(slug)]),
      )
      told.value = new Set(listed.filter(({ selected }) => selected).map(({ slug }) => slug))
      chosen.value = new Set(listed.map(({ slug }) => slug).filter((slug) => unsent.get(slug) ?? told.value.has(slug)))
    },
    { flush: 'sync' },
  )

  async function loadBrokers(): Promise<void> {
    if (!(await load()) && failed.value !== null) notify('negative', 'Failed to load brokers')
  }

  const set = (answers: Set<string>, slug: string, isOn: boolean) => (isOn ? answers.add(slug) : answers.delete(slug))
  const choose = (slug: string, isOn: boolean) => set(chosen.value, slug, isOn)

  /** Sends the answer for one broker. Where that fails, the former one is shown again. */
  async function send({ slug, name }: BrokerProvider): Promise<boolean> {
    const isSameSession = sessionGuard()
    const isOn = chosen.value.has(slug)
    pending.value.add(slug)
    try {
      const present = (await readFirst(fetchBrokers())).find((broker) => broker.slug === slug)
      // The call only turns the answer over: one that another device has given already would be taken back.
      if (Boolean(present?.selected) !== isOn) {
        await remoteCall('broker', 'toggleSelection', { broker_slug: slug }, { keepsSession: true })
      }
      if (isSameSession()) set(told.value, slug, isOn)
      return isSameSession()
    } catch (error) {
      logFailure(error)
      if (!isSameSession()) return false
      choose(slug, !isOn)
      notify('negative', `Failed to update ${name}`)
      // It may have been changed all the same, and the next call would change it back.
      if (hasUnknownOutcome(error)) void load({ silent: true })
      return false
    } finally {
      pending.value.delete(slug)
    }
  }

  /** Sends what differs, one after the other, up to the first failure. */
  async function sendAll(): Promise<boolean> {
    for (const broker of brokers.value.filter(({ slug }) => hasChanged(slug))) {
      if (!(await send(broker))) return false
    }
    return true
  }

  return { brokers, loading, failed, loadBrokers, chosen, choose, count, pending, send, sendAll }
}
