import { computed, inject, provide, ref, type InjectionKey } from 'vue'
import { apiErrorMessage, failureBody, hasUnknownOutcome } from '@/shared/answers/failures'
import { lastClick } from '@/shared/steps/lastClick'
import { notify } from '@/shared/steps/notify'
import { UNKNOWN_OUTCOME, useAction } from '@/shared/steps/useAction'
import type { Bot } from '@/types/bot'
import { botNameValid } from '../widgets/settings/botName'
import { blockedBy, exceedsPlan } from '../widgets/settings/checks'
import { STEP_GROUPS, STEPS, type Step } from './steps'
import { useBotCreateForm, type BotCreateForm, type BotVariant } from './useBotCreateForm'

export type SubmitHandler = (payload: Partial<Bot>) => Promise<{ id?: number | null }>

/** The message that tells what keeps the user from the next step. */
interface StepMessage {
  text: string
  isError: boolean
  /** Whether another plan would help. */
  isPlan?: boolean
  /** Whether the last save got no answer. The list of bots tells then if there is a new one. */
  isUnsure?: boolean
}

const FAILED = 'Failed to create bot'
const LOST_BOT = {
  text: UNKNOWN_OUTCOME,
  again: {
    title: 'Create another bot?',
    message:
      'The last new bot got no answer and may have been created all the same. Look at your bots first. Create another one?',
    ok: 'Create another bot',
    danger: true,
  },
}
const isLimitRefusal = (error: unknown) => failureBody(error)?.code === 'BOT_LIMIT_REACHED'

function basicsHint({
  form,
  loadingDemateAccounts,
  demateAccountsFailed,
  demateAccountOptions,
}: BotCreateForm): string {
  const { name, demateAccountId, enableMarkets } = form.value
  if (!botNameValid(name)) return 'Enter a bot name to continue.'
  if (demateAccountId === null) {
    const hasNone = !loadingDemateAccounts.value && !demateAccountsFailed.value && !demateAccountOptions.value.length
    return `${hasNone ? 'Connect' : 'Select'} a trading account to continue.`
  }
  return enableMarkets.length ? '' : 'Select at least one market to continue.'
}

/** The wizard's three steps, and the save at their end. */
function createWizard(variant: BotVariant, submitHandler: SubmitHandler, created: (id: number | null) => void) {
  const bot = useBotCreateForm({ variant })
  const { form, isStep1Valid, isStep2Valid, isFormValid, isLimitKnown, botLimitStatus, planFieldLimits } = bot
  const step = ref<Step>(1)
  const isAdvancedOpen = ref(false)

  /**
   * Opens the bot once it has been created. Where that takes long or fails, another press opens it again and creates no
   * second one.
   */
  let open: (() => void) | undefined
  const {
    run: save,
    busy: saving,
    failure,
  } = useAction(async () => bot.draft.keptUntil(submitHandler(bot.buildPayload())), {
    done: 'Bot created successfully',
    failed: (error) =>
      apiErrorMessage(error, isLimitRefusal(error) ? 'Bot limit reached. Upgrade your plan to add more bots.' : FAILED),
    inPlace: hasUnknownOutcome,
    record: () => `new ${variant} bot`,
    unsure: LOST_BOT,
    // After a failure, the plan may have no room for another bot. After a success there is nothing to load: the way to
    // the new bot must stay open.
    shows: () => (open ? Promise.resolve(true) : bot.loadLimits()),
    then: ({ id = null }) => {
      open = () => created(id)
      open()
    },
  })

  const isLimitReached = computed(() => isLimitKnown.value && !botLimitStatus.value.canAdd)
  const hasRoom = computed(() => isLimitKnown.value && botLimitStatus.value.canAdd)
  const exceedsInStep2 = computed(() => exceedsPlan(STEP_GROUPS[2], form.value, planFieldLimits.value))
  const exceeds = computed(() => exceedsInStep2.value || exceedsPlan(STEP_GROUPS[3], form.value, planFieldLimits.value))

  const canContinue = computed(() => {
    if (!hasRoom.value) return false
    return step.value === 1 ? isStep1Valid.value : isStep2Valid.value && !exceedsInStep2.value
  })
  const canCreate = computed(() => hasRoom.value && isFormValid.value && !exceeds.value && !saving.value)

  function isReachable(wanted: Step): boolean {
    if (wanted <= step.value) return true
    return isStep1Valid.value && (wanted === 2 || (isStep2Valid.value && !exceedsInStep2.value))
  }

  function goTo(wanted: Step): void {
    if (wanted === step.value || !isReachable(wanted)) return
    step.value = wanted
    // The next step's button stands where the last one's was. This keeps a double click from skipping a step.
    lastClick().hasBegunStep = true
    window.scrollTo({ top: 0 })
  }

  const message = computed<StepMessage>(() => {
    if (failure.value && hasUnknownOutcome(failure.value.error)) {
      return { text: failure.value.text, isError: true, isUnsure: true }
    }
    const { current, max } = botLimitStatus.value
    if (isLimitReached.value) {
      const text = `Bot limit reached (${current}/${max}). Upgrade your plan to add more bots.`
      return { text, isError: true }
    }
    const isBeyondPlan = step.value === 2 ? exceedsInStep2.value : step.value === 3 && exceeds.value
    const isError = isBeyondPlan || (step.value === 3 && !isFormValid.value)
    const fault = step.value === 1 ? basicsHint(bot) : blockedBy(STEP_GROUPS[step.value], form.value)
    if (fault) return { text: fault, isError }
    if (isBeyondPlan) {
      return { text: 'A value exceeds your plan limits. Check the highlighted fields.', isError, isPlan: true }
    }
    if (isError) return { text: 'Some values are invalid. Go back and review steps 1 and 2.', isError }
    return { text: isLimitKnown.value ? '' : 'Checking what your plan allows…', isError }
  })

  async function submit(): Promise<void> {
    if (open) return open()
    if (!isFormValid.value) {
      notify('negative', 'Please fill in all required fields')
      return
    }
    await save()
  }

  return {
    ...bot,
    saving,
    step,
    isAdvancedOpen,
    subtitle: computed(() => STEPS.find((one) => one.step === step.value)?.subtitle ?? ''),
    isLimitReached,
    canContinue,
    canCreate,
    message,
    isReachable,
    goTo,
    submit,
  }
}

const WIZARD: InjectionKey<ReturnType<typeof createWizard>> = Symbol('bot create wizard')

export function provideWizard(...options: Parameters<typeof createWizard>) {
  const wizard = createWizard(...options)
  provide(WIZARD, wizard)
  return wizard
}

/** Returns the wizard that the calling step belongs to. */
export function useWizard() {
  const wizard = inject(WIZARD)
  if (!wizard) throw new Error('A step of the wizard stands outside of it')
  return wizard
}
