import { computed, ref, watch } from 'vue'
import { remoteAnswer } from '@/app/remoteCall'
import { ServiceFailure } from '@/shared/answers/failures'
import { readFirst } from '@/shared/forms/changes'
import { leaveFor } from '@/shared/outside/leaveFor'
import { isWebAddress } from '@/shared/outside/links'
import { noteVisit } from '@/shared/outside/ownVisits'
import { useAction } from '@/shared/steps/useAction'
import { fetchDemateAccounts } from '@/stores/demateAccounts'
import type { BrokerProvider, ConnectBrokerResult } from '@/types/broker'
import type { DematAccount } from '@/types/demateAccount'
import { credentialsOf, fieldsOf, isRequired, storedValues, type Entered } from './credentialFields'
import { guideFor } from './guides/catalogue'
import { useBrokerSetup } from './useBrokerSetup'

interface Connection {
  /** The account to connect. None for a first connection. */
  account: () => DematAccount | undefined
  brokers: () => BrokerProvider[]
  initialBroker: () => string
  /** Loads the accounts anew, and tells whether that succeeded. `id` names the account that was just saved. */
  loadAccounts: (id?: number) => Promise<boolean>
  close: () => void
}

type Outcome = { next: 'allow' | 'register'; address: string } | { next: 'wait'; reason: string } | { next: 'done' }

const refusal = (message: string) => new ServiceFailure(message, { status: 200, body: { message } })

/** Tells what has to follow once the service has taken the credentials. Throws a refusal, with its reason. */
function outcomeOf({ error, message, ...result }: ConnectBrokerResult): Outcome {
  if (result.requires_redirect && result.redirect_url) {
    if (!isWebAddress(result.redirect_url)) throw new Error('The address of the broker’s page can’t be opened')
    return { next: 'allow', address: result.redirect_url }
  }
  if (result.provisioning) {
    return { next: 'wait', reason: error || 'An order manager is being provisioned. Retry in a few minutes.' }
  }
  if (result.success) return { next: 'done' }
  throw refusal(error || message || 'The broker rejected these credentials.')
}

/** The name that the user gave the account. A paper account has none. */
const nameOf = (account?: DematAccount) => (!account?.is_mock && account?.name) || ''

/**
 * The broker of an account, and whether it is a paper account, in one text for comparisons: before another broker is
 * connected, the user has to see what that replaces.
 */
const connectionOf = (account?: DematAccount) => account && `${account.demate_provider_key} ${Boolean(account.is_mock)}`

function changedText(present?: DematAccount): string {
  const now = present ? `connected to ${present.demate_provider_name ?? 'another broker'}` : 'gone'
  return `Your broker account was changed elsewhere meanwhile: it is ${now} now. Connect again to use what you entered.`
}

const REGISTER = [
  'info',
  'Account saved. Register the Redirect URL in your Upstox app, then continue.',
  { timeout: 8000 },
] as const

/** The form that connects a broker: the fields that the broker asks for, what is typed, and what follows its saving. */
export function useConnectForm({ account, brokers, initialBroker, loadAccounts, close }: Connection) {
  const slug = ref('')
  const shownLabel = nameOf(account())
  const label = ref(shownLabel)
  const entered = ref<Entered>({})
  /** The values that the fields were filled with. The account itself may have changed since. */
  let shown: Entered = {}
  const analyticsToken = ref('')
  /** The id of the account that this form has saved, for as long as the accounts don't include it. */
  const savedId = ref<number>()
  /** The address of the broker's page, while the user first has to register something there. */
  const continueAddress = ref('')
  const isLeaving = ref(false)
  const problem = ref<{ text: string; tone?: 'warn' }>()
  /** Whether the user has tried to send the form, so that missing fields are marked. */
  const isChecked = ref(false)

  const broker = computed(() => brokers().find((broker) => broker.slug === slug.value))
  const guide = computed(() => guideFor(slug.value))
  const accountId = computed(() => account()?.id ?? savedId.value)
  const isPaper = computed(() => account()?.is_mock === true)
  const currentBroker = computed(() => account()?.demate_provider_key ?? '')
  const isOther = computed(() => currentBroker.value !== '' && currentBroker.value !== slug.value)
  const isReplacing = computed(() => isOther.value && !isPaper.value)
  const needsAll = computed(() => !account() || isPaper.value || isOther.value)

  /**
   * The places where the broker shows each value. A broker without a guide of its own gets the first one, whose places
   * would be wrong.
   */
  const sources = computed(() => (guide.value.slug === slug.value ? guide.value.fields : []))
  const fields = computed(() =>
    fieldsOf(broker.value).map((field) => {
      const required = needsAll.value && isRequired(slug.value, field.key)
      const isMissing = required && isChecked.value && !entered.value[field.key]?.trim()
      const source = sources.value.find(({ key }) => key === field.key)?.source
      return { ...field, hint: field.hint ?? source, required, isMissing }
    }),
  )

  /** Whether the service has what was entered. */
  const isSaved = ref(false)
  const isWritten = computed(() => {
    const isEntered = fields.value.some(({ key }) => (entered.value[key] ?? '') !== (shown[key] ?? ''))
    return !isSaved.value && (isEntered || analyticsToken.value !== '')
  })

  const setup = useBrokerSetup(
    () => slug.value,
    () => accountId.value,
  )

  const sending = useAction(send, {
    inPlace: true,
    failed: 'Could not connect the broker.',
    done({ next }, { name }) {
      if (next === 'done') return `${name} connected`
      return next === 'register' ? REGISTER : ''
    },
    then: conclude,
    // On the way to the broker's page nothing is loaded: `leave` loads the accounts once the user is back.
    shows: async () => isLeaving.value || loadAccounts(savedId.value),
    record: () => `broker account ${accountId.value ?? ''}`,
  })

  function choose(wanted: string): void {
    // An account that was named after its broker must not keep that name with another broker.
    if (wanted !== slug.value && label.value === broker.value?.name) label.value = ''
    slug.value = wanted
    problem.value = undefined
    sending.failure.value = null
    isChecked.value = false
    shown = broker.value ? storedValues(broker.value, account()) : {}
    entered.value = { ...shown }
    analyticsToken.value = ''
    continueAddress.value = ''
  }

  watch(
    brokers,
    (listed) => {
      if (broker.value) return
      const wanted = initialBroker() || currentBroker.value || 'upstox'
      choose((listed.find((one) => one.slug === wanted) ?? listed[0])?.slug ?? '')
    },
    { immediate: true },
  )
  watch(initialBroker, (wanted) => {
    if (wanted && wanted !== slug.value && brokers().some((one) => one.slug === wanted)) choose(wanted)
  })
  // A change after saving has to be saved, too, before the broker's page opens.
  watch(
    [entered, analyticsToken, label],
    () => {
      continueAddress.value = ''
      isSaved.value = false
    },
    { deep: true },
  )

  async function presentAccount(): Promise<DematAccount | undefined> {
    const accounts = await readFirst(fetchDemateAccounts())
    const present = accountId.value === undefined ? accounts[0] : accounts.find(({ id }) => id === accountId.value)
    const isSeen = savedId.value !== undefined || connectionOf(present) === connectionOf(account())
    if (!isSeen) throw refusal(changedText(present))
    return present
  }

  async function send(chosen: BrokerProvider): Promise<Outcome> {
    // The callback address to register at Upstox is known only once there is an account.
    const isFirst = chosen.slug === 'upstox' && accountId.value === undefined && !setup.preview.value.hasAccount
    const present = await presentAccount()
    const name = label.value === shownLabel ? nameOf(present) : label.value
    const stored = storedValues(chosen, present)
    const details = { shown, stored, name, analyticsToken: analyticsToken.value }
    const result = await remoteAnswer('broker', 'connectBroker', {
      ...(accountId.value !== undefined && { demate_id: accountId.value }),
      provider_id: chosen.id,
      credentials: credentialsOf(chosen, entered.value, details),
    })
    const id = Number(result?.demate_id ?? NaN)
    if (Number.isFinite(id)) savedId.value = id
    const outcome = outcomeOf(result ?? {})
    return isFirst && outcome.next === 'allow' ? { ...outcome, next: 'register' } : outcome
  }

  /**
   * Opens the broker's page. Once the user is back, all that may have changed there is loaded again, and with it what
   * the way to that page has cut off.
   */
  async function leave(address: string): Promise<void> {
    isLeaving.value = true
    noteVisit('broker')
    await leaveFor(address)
    isLeaving.value = false
    void loadAccounts(savedId.value)
    void setup.refresh()
  }

  function conclude(outcome: Outcome): void {
    isSaved.value = true
    if (outcome.next === 'allow') void leave(outcome.address)
    if (outcome.next === 'done') close()
    if (outcome.next === 'wait') problem.value = { text: outcome.reason, tone: 'warn' }
    if (outcome.next === 'register') continueAddress.value = outcome.address
  }

  async function submit(): Promise<void> {
    if (continueAddress.value) return leave(continueAddress.value)
    const chosen = broker.value
    if (!chosen) return
    problem.value = undefined
    isChecked.value = true
    const missing = fields.value.filter(({ isMissing }) => isMissing)
    if (missing.length) {
      problem.value = { text: `Enter ${missing.map((field) => field.label).join(', ')}.` }
      return
    }
    await sending.run(chosen)
    // An order manager may have been made for the account, whatever the answer was.
    if (!isLeaving.value) void setup.refresh()
  }

  return {
    slug,
    choose,
    label,
    entered,
    analyticsToken,
    continueAddress,
    broker,
    guide,
    fields,
    isPaper,
    isReplacing,
    needsAll,
    isWritten,
    setup,
    /** Whether the account is saved, but has to wait for an order manager before it can trade. */
    isWaiting: computed(() => problem.value?.tone === 'warn'),
    submit,
    busy: computed(() => sending.busy.value || isLeaving.value),
    problem: computed(() => problem.value ?? sending.failure.value),
  }
}
