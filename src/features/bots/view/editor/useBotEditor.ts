import { computed, ref, shallowRef } from 'vue'
import { toNumber } from '@/shared/formats/formatters'
import type { FieldValues } from '@/shared/forms/fields'
import { useDraft } from '@/shared/forms/useDraft'
import { useLoad } from '@/shared/loads/useLoad'
import type { Question } from '@/shared/steps/confirmAction'
import { useAction } from '@/shared/steps/useAction'
import { fetchMarketTypes } from '@/stores/marketTypes'
import type { Bot } from '@/types/bot'
import type { DematAccount } from '@/types/demateAccount'
import type { MarketType } from '@/types/market'
import { keysIn, withTicks } from '../botRecord'
import { liveModeQuestion } from '../header/useBotSwitches'
import { safeModeQuestion } from '../quick-actions/useSafeMode'
import type { BotView } from '../useBotView'
import { missingNumber, numbersOf } from './editorFields'

/** The defaults for settings that older records may lack. Filling them in doesn't count as a change. */
const FILLED: Partial<Bot> = {
  upperRangeLimit: 600,
  lowerRangeLimit: 600,
  maxHoldingTime: 0,
  offWithMarket: false,
  manualTradeOn: false,
  safeModeTargetLoss: 0,
  allowedOpenPosition: 3,
}

/**
 * Settings that the editor shows empty where the record lacks them. The draft needs an example of each to know its
 * type.
 */
const UNFILLED: FieldValues = { softTargetProfitPercentage: 0, softTargetHoldMinutes: 0 }

const LEAST: Partial<Record<keyof Bot, number>> = {
  maxBudgetForBotAction: 1000,
  maxBudgetPerScript: 1000,
  minProfitPercentage: 1,
  maxOrderExecute: 1,
  allowedLot: 1,
}

/**
 * Settings that the bot itself or another switch may change at any moment. They travel only if they were edited here.
 */
const CHANGED_ELSEWHERE = new Set<string>([
  'status',
  'isLive',
  'hasPauseNewLotAdd',
  'isInSafeMode',
  'safeModeActivatedAt',
  'safeModeConversionType',
  'isSoftTargetPaused',
] satisfies (keyof Bot)[])

const withoutChangedElsewhere = (bot: Bot): Partial<Bot> =>
  Object.fromEntries(Object.entries(bot).filter(([key]) => !CHANGED_ELSEWHERE.has(key)))

/** Asks before a save that closes trades or sets real money to work, in the words of the settings' own switches. */
function questionOf(bot: Bot, { isLive, hasPauseNewLotAdd }: Partial<Bot>): Question | '' {
  const aboutMode = isLive === undefined ? null : liveModeQuestion(bot, isLive)
  const aboutPause = hasPauseNewLotAdd === false ? safeModeQuestion(bot, true) : null
  if (!aboutMode || !aboutPause) return aboutMode ?? aboutPause ?? ''
  const message = `${aboutMode.message} ${aboutPause.message}`
  return { title: 'Save Changes', message, ok: 'Save Changes', color: 'warning', escapable: true }
}

/** Writes a value for comparison. Markets are sorted, since the order in which they were chosen makes no difference. */
const comparable = (value: unknown) => JSON.stringify(Array.isArray(value) ? [...value].sort() : (value ?? null))

function filled(bot: Bot): Bot {
  const missing = Object.entries(FILLED).filter(([key]) => (bot[key as keyof Bot] ?? null) === null)
  return { ...bot, ...Object.fromEntries(missing) }
}

/**
 * The broker account that the editor begins with. Only a bot without an account is offered one. Where the bot's own isn't
 * on the list, a person has to choose: the bot's money must not move by itself.
 */
function accountFor(held: number | null, accounts: readonly DematAccount[]): number | null {
  if (held === null) return accounts[0]?.id ?? null
  const isListed = accounts.some(({ id }) => id === held)
  return isListed ? held : null
}

/** Returns a bot's settings as the form holds them, with the markets as a list and the account checked. */
const formOf = (bot: Bot, accounts: readonly DematAccount[]): FieldValues => ({
  ...filled(bot),
  ...numbersOf(filled(bot)),
  enableMarkets: keysIn(bot.enableMarkets),
  demate_accounts_model_id: accountFor(bot.demate_accounts_model_id ?? null, accounts),
})

/** Edits all settings of the bot at once. Only what was changed is laid over the bot as it is by then. */
export function useBotEditor(view: BotView) {
  const { id, mode, bot, readBot, refreshBot, saveBotChange, changed, onBot } = view
  const open = ref(false)

  const accounts = useLoad<DematAccount[]>(() => mode.accounts(bot.value), { initial: [], immediate: false })
  const markets = useLoad<MarketType[]>(fetchMarketTypes, { initial: [], immediate: false })
  const preparing = ref(false)

  /** The bot as the form was filled with it: the page may have loaded it anew since. */
  const opened = shallowRef(bot.value)
  const before = computed(() => formOf(opened.value, accounts.data.value))
  const draft = useDraft(`${mode.record} ${id}`, () => before.value, UNFILLED)
  const { form } = draft

  function fill(): void {
    opened.value = bot.value
    draft.begin(before.value)
  }

  async function start(): Promise<void> {
    if (!mode.canEdit || !bot.value.id || preparing.value) return
    preparing.value = true
    await Promise.all([accounts.load(), markets.load()])
    preparing.value = false
    fill()
    open.value = true
  }

  const edited = computed(() =>
    Object.keys(form.value).filter((key) => comparable(form.value[key]) !== comparable(before.value[key])),
  )
  const isComplete = computed(() => {
    const { name, demate_accounts_model_id: account, enableMarkets } = form.value
    // An account that a draft has kept may have been disconnected since.
    const hasAccount = accounts.data.value.some(({ id }) => id === account)
    const hasMarkets = Array.isArray(enableMarkets) && enableMarkets.length > 0
    const isEnough = Object.entries(LEAST).every(([key, least]) => toNumber(form.value[key]) >= least)
    return Boolean(name) && hasAccount && hasMarkets && isEnough
  })
  /** The label of a field that needs a number before anything can be saved. */
  const missing = computed(() => missingNumber(form.value, before.value))
  const canSave = computed(() => open.value && edited.value.length > 0 && isComplete.value && !missing.value)

  async function save(change: Partial<Bot>): Promise<Partial<Bot>> {
    const present = filled(await readBot())
    const saved = { ...change }
    if (saved.enableMarkets) {
      saved.enableMarkets = withTicks(present, keysIn(saved.enableMarkets), keysIn(opened.value.enableMarkets))
    }
    await saveBotChange({ ...withoutChangedElsewhere(present), ...saved, id })
    return saved
  }

  const { run, busy } = useAction((change: Partial<Bot>) => draft.keptUntil(save(change)), {
    ask: (change) => questionOf(bot.value, change),
    done: 'Bot updated successfully',
    failed: 'Failed to update bot',
    then(saved) {
      open.value = false
      changed(saved)
    },
    ...onBot,
    /** The save may have been done all the same. What the bot holds by now is no change any more. */
    async recheck() {
      const isLoaded = await refreshBot()
      if (isLoaded) fill()
      return isLoaded
    },
  })

  function submit(): void {
    if (!canSave.value) return
    const change = Object.fromEntries(edited.value.map((key) => [key, form.value[key]]))
    if (Array.isArray(change.enableMarkets)) change.enableMarkets = change.enableMarkets.join(',')
    // The account that a bot without one was offered counts as chosen.
    if (!bot.value.demate_accounts_model_id) change.demate_accounts_model_id = form.value.demate_accounts_model_id
    void run(change)
  }

  return { open, draft, form, before, accounts, markets, preparing, busy, missing, canSave, start, submit }
}
