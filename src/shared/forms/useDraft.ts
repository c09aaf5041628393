import { tryOnScopeDispose } from '@vueuse/core'
import {
  computed,
  effectScope,
  ref,
  shallowRef,
  toValue,
  watch,
  type ComputedRef,
  type MaybeRefOrGetter,
  type Ref,
  type ShallowRef,
} from 'vue'
import { accepted, hasUnknownOutcome } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { isSame, withChanges } from './changes'
import type { FieldValues } from './fields'
import { hasOwner, keepWriting, keptWriting, onDraftsForgotten } from './keptDrafts'

/** What somebody has written and neither sent nor saved. */
export interface Draft<Form = FieldValues> {
  form: Ref<Form>
  /** Whether anything would be lost. */
  isWritten: ComputedRef<boolean>
  /** Whether it was written before this form opened. */
  isBack: ComputedRef<boolean>
  /** Whether it has been sent and its answer is awaited. */
  isSending: Readonly<Ref<boolean>>
  /** Whether it has been sent without an answer, so that it may have arrived. */
  isTried: Readonly<Ref<boolean>>
  /** Puts a record that has loaded below what is written; without one, the empty form as it is by now. */
  begin: (record?: Form) => void
  clear: () => void
  /**
   * Forgets what is written by now once the request that takes it to the service has succeeded. Who has written more in
   * the meantime finds all of the form as it was.
   */
  keptUntil: <Answer>(request: Promise<Answer>) => Promise<Answer>
}

/** It is one and the same wherever its form is shown. */
interface SharedDraft extends Omit<Draft, 'keptUntil'> {
  /** Another screen shows it, whose empty form may be another one. */
  openWith: (empty: () => FieldValues) => void
  keptUntil: <Answer>(request: Promise<Answer>, isShown: () => boolean) => Promise<Answer>
}

const drafts = new Map<string, SharedDraft>()
onDraftsForgotten(() => {
  const former = [...drafts.values()]
  drafts.clear()
  for (const { clear } of former) clear()
})

/** A number may be written as a text, and what is not set yet can become any of both. */
function isLike(value: unknown, sample: unknown): boolean {
  if (Array.isArray(sample)) return Array.isArray(value) && value.every((one) => isLike(one, sample[0]))
  if (isRecord(sample)) {
    return isRecord(value) && Object.keys({ ...sample, ...value }).every((name) => isLike(value[name], sample[name]))
  }
  if (typeof value === 'object' && value !== null) return false
  return typeof value === typeof sample || !['string', 'boolean'].includes(typeof sample)
}

type Texts = Partial<Record<string, string>>
const textsOf = (form: FieldValues): Texts =>
  Object.fromEntries(Object.entries(form).map(([name, value]) => [name, JSON.stringify(value)]))
/** Those of the fields that are changed. */
const ofThese = (texts: Texts, changes: FieldValues): Texts =>
  Object.fromEntries(Object.keys(changes).map((name) => [name, texts[name]]))
const formIn = (texts: Texts): FieldValues =>
  Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text && (JSON.parse(text) as unknown)]))

function createDraft(key: string, usual: () => FieldValues, like: FieldValues): SharedDraft {
  let empty = usual
  const form = ref(empty())
  /** The form as it is while nothing is written in it. */
  const below = shallowRef(textsOf(form.value))
  let record: Texts | undefined

  const written = computed(() =>
    Object.fromEntries(
      Object.entries(form.value).filter(([name, value]) => JSON.stringify(value) !== below.value[name]),
    ),
  )
  const writtenTexts = () => ofThese(textsOf(form.value), written.value)
  const isWritten = computed(() => Object.keys(written.value).length > 0)
  const wasWritten = ref(false)
  /** What was sent last, until it is answered. */
  const underWay = shallowRef<Texts>()

  function open(changes = written.value, before = below.value): void {
    // A record that is yet to load may differ from an empty form also in these.
    below.value = { ...textsOf(empty()), ...ofThese(before, changes) }
    form.value = { ...empty(), ...changes }
  }

  const sample = { ...empty(), ...like }
  const { changes, before, tried } = keptWriting(key)
  const isTried = ref(tried === true)
  open(
    Object.fromEntries(
      Object.entries(isRecord(changes) ? changes : {}).filter(
        ([name, value]) => name in sample && isLike(value, sample[name]),
      ),
    ),
    isRecord(before) ? textsOf(before) : {},
  )

  /** Tells whether it was still awaited: an answer says nothing of a form that was emptied or sent again since. */
  function answered(sent: Texts, isUnsure: boolean): boolean {
    if (underWay.value !== sent) return false
    underWay.value = undefined
    isTried.value = isUnsure
    return true
  }

  const draft: SharedDraft = {
    form,
    isWritten,
    isBack: computed(() => wasWritten.value && isWritten.value),
    isSending: computed(() => underWay.value !== undefined),
    isTried,
    openWith(present) {
      empty = present
      open()
      wasWritten.value = isWritten.value
    },
    begin(loaded) {
      if (!loaded) return open()
      const hasWritten = isWritten.value
      const edited = withChanges(loaded, form.value, formIn(below.value))
      record = textsOf(loaded)
      below.value = record
      form.value = edited
      // The record holds it by now: it has arrived.
      if (hasWritten && !isWritten.value) isTried.value = false
    },
    clear() {
      underWay.value = undefined
      wasWritten.value = false
      isTried.value = false
      form.value = record ? formIn(record) : empty()
      below.value = textsOf(form.value)
    },
    async keptUntil(request, isShown) {
      const sent = writtenTexts()
      const wasTried = isTried.value
      underWay.value = sent
      // The page may be loaded anew before there is an answer.
      isTried.value = true
      const answer = await request.then(accepted).catch((error: unknown) => {
        answered(sent, wasTried || hasUnknownOutcome(error))
        throw error
      })
      if (!answered(sent, false)) return answer
      if (record || isSame(writtenTexts(), sent)) below.value = { ...below.value, ...sent }
      if (record) record = below.value
      // Who has come back to it would send it again. Where it was sent from, an emptied field would say what it needs.
      else if (!isWritten.value && !isShown()) draft.clear()
      // What was there before has been sent by now.
      wasWritten.value = false
      return answer
    },
  }
  // It is kept longer than any screen that shows it.
  effectScope(true).run(() =>
    watch([written, isTried], () => {
      if (drafts.get(key) !== draft) return
      const before = formIn(ofThese(below.value, written.value))
      const isKept = isWritten.value || isTried.value
      keepWriting(key, isKept ? { changes: written.value, before, tried: isTried.value } : {})
    }),
  )
  return draft
}

/** The draft with this key, the same wherever it is asked for. */
function sharedDraft(key: string, empty: () => FieldValues, like: FieldValues): SharedDraft {
  const draft = drafts.get(key) ?? createDraft(key, empty, like)
  if (hasOwner()) drafts.set(key, draft)
  return draft
}

/** The draft that a key names, also when it comes to name another one. */
export function useDraftOf<Form extends object>(
  key: () => string,
  empty: () => Form,
  like?: Partial<Form>,
): Readonly<ShallowRef<Draft<Form>>>
// Which value belongs to which name is settled in the form's type: here all are alike.
export function useDraftOf(key: () => string, empty: () => FieldValues, like: FieldValues = {}) {
  let shown: Draft | undefined
  tryOnScopeDispose(() => (shown = undefined))

  function open(): Draft {
    const shared = sharedDraft(key(), empty, like)
    shared.openWith(empty)
    const own: Draft = { ...shared, keptUntil: (request) => shared.keptUntil(request, () => shown === own) }
    shown = own
    return own
  }
  const opened = shallowRef(open())
  watch(key, () => (opened.value = open()), { flush: 'sync' })
  return opened
}

/**
 * A form that holds what was written in it: after a failure, after going away and back, after a reload of the page, and
 * after a session that ended in its middle, for the same person. Secrets don't belong in it, since it is stored. `like`
 * shows what a list holds that begins empty, where that is more than texts and numbers.
 *
 *     const { form, keptUntil } = useDraft('notice', emptyNotice)
 *     const { run: publish } = useAction(() => keptUntil(send(form.value)))
 */
export function useDraft<Form extends object>(
  key: MaybeRefOrGetter<string>,
  empty: () => Form,
  like?: Partial<Form>,
): Draft<Form> {
  const draft = useDraftOf(() => toValue(key), empty, like)
  return {
    form: computed({ get: () => draft.value.form.value, set: (written) => (draft.value.form.value = written) }),
    isWritten: computed(() => draft.value.isWritten.value),
    isBack: computed(() => draft.value.isBack.value),
    isSending: computed(() => draft.value.isSending.value),
    isTried: computed(() => draft.value.isTried.value),
    begin: (record) => draft.value.begin(record),
    clear: () => draft.value.clear(),
    keptUntil: (request) => draft.value.keptUntil(request),
  }
}
