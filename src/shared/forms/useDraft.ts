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

/**
 * A form with what somebody has written in it and neither sent nor saved.
 *
 * A draft begins when a screen first asks for its key, and lives as long as the page: a screen that is opened again finds
 * it as it was left. The changed fields are stored too, so that they survive a reload. A draft ends, and its form is
 * empty again, when the person discards it or signs out, or when it has been sent.
 *
 * A field counts as written when it differs from the untouched form. That is the empty form or, as soon as it has loaded,
 * the record that is edited.
 */
export interface Draft<Form = FieldValues> {
  form: Ref<Form>
  /** Whether anything would be lost if the form closed. */
  isWritten: ComputedRef<boolean>
  /** Whether something in the form was written before this screen opened. */
  isBack: ComputedRef<boolean>
  /** Whether the form has been sent and its answer is awaited. */
  isSending: Readonly<Ref<boolean>>
  /** Whether the form has been sent without an answer, so that it may have arrived. */
  isTried: Readonly<Ref<boolean>>
  /** Lays the changes over a record that has loaded; without one, over the empty form as it is by now. */
  begin: (record?: Form) => void
  /** Discards all changes. */
  clear: () => void
  /**
   * Takes the request that sends the form. Once that has succeeded, the fields that were sent no longer count as written.
   * A form for something new, as a notice, stays whole, though, if somebody has gone on writing in it meanwhile: were only
   * the sent fields emptied, the rest could go to other people.
   */
  keptUntil: <Answer>(request: Promise<Answer>) => Promise<Answer>
}

/** The draft behind all screens that show its form, now or one after the other. */
interface SharedDraft extends Omit<Draft, 'keptUntil'> {
  /** Called when a screen opens the form. This screen may start from other values than the one before it. */
  showWith: (emptyForm: () => FieldValues) => void
  /** `isStillShown` tells whether the screen that has sent the form is still there. */
  keptUntil: <Answer>(request: Promise<Answer>, isStillShown: () => boolean) => Promise<Answer>
}

const drafts = new Map<string, SharedDraft>()
onDraftsForgotten(() => {
  const former = [...drafts.values()]
  drafts.clear()
  for (const { clear } of former) clear()
})

/**
 * Tells whether a stored value fits a field, judged by a sample of the field. A number may be written as a text, and a
 * field that is not set yet can become either.
 */
function isLike(value: unknown, sample: unknown): boolean {
  if (Array.isArray(sample)) return Array.isArray(value) && value.every((one) => isLike(one, sample[0]))
  if (isRecord(sample)) {
    return isRecord(value) && Object.keys({ ...sample, ...value }).every((name) => isLike(value[name], sample[name]))
  }
  if (typeof value === 'object' && value !== null) return false
  return typeof value === typeof sample || !['string', 'boolean'].includes(typeof sample)
}

/** Fields as JSON texts, by name. Texts can be compared, and don't change when somebody edits a list in place. */
type Snapshot = Partial<Record<string, string>>

const snapshotOf = (fields: FieldValues): Snapshot =>
  Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, JSON.stringify(value)]))

const fieldsIn = (snapshot: Snapshot): FieldValues =>
  Object.fromEntries(Object.entries(snapshot).map(([name, text]) => [name, text && (JSON.parse(text) as unknown)]))

const pick = (snapshot: Snapshot, names: readonly string[]): Snapshot =>
  Object.fromEntries(names.map((name) => [name, snapshot[name]]))

function createDraft(key: string, firstEmptyForm: () => FieldValues, like: FieldValues): SharedDraft {
  let emptyForm = firstEmptyForm
  const form = ref(emptyForm())
  /** The form without any changes. */
  const untouched = shallowRef(snapshotOf(form.value))
  /** The record that is edited, as it was loaded or saved last. A form for something new has none. */
  let record: Snapshot | undefined

  const changes = computed(() =>
    Object.fromEntries(
      Object.entries(form.value).filter(([name, value]) => JSON.stringify(value) !== untouched.value[name]),
    ),
  )
  const isWritten = computed(() => Object.keys(changes.value).length > 0)
  const hasFormerChanges = ref(false)
  /** The changes that were sent last, until there is an answer. */
  const awaited = shallowRef<Snapshot>()

  /** Lays changes over the empty form. `before` holds the changed fields without their changes. */
  function layOverEmptyForm(changed: FieldValues, before: Snapshot): void {
    // Once a record loads, `before` tells what was added to its lists and what was taken away.
    untouched.value = { ...snapshotOf(emptyForm()), ...pick(before, Object.keys(changed)) }
    form.value = { ...emptyForm(), ...changed }
  }

  const stored = keptWriting(key)
  const sample = { ...emptyForm(), ...like }
  const storedChanges = Object.entries(isRecord(stored.changes) ? stored.changes : {})
  const fittingChanges = storedChanges.filter(([name, value]) => name in sample && isLike(value, sample[name]))
  layOverEmptyForm(Object.fromEntries(fittingChanges), isRecord(stored.before) ? snapshotOf(stored.before) : {})
  const isTried = ref(stored.tried === true)

  /**
   * Ends the wait for an answer. Tells `false` when nobody waits for it any more: the form was emptied or sent again
   * since, and the answer says nothing of what it holds now.
   */
  function endWait(sent: Snapshot, mayHaveArrived: boolean): boolean {
    if (awaited.value !== sent) return false
    awaited.value = undefined
    isTried.value = mayHaveArrived
    return true
  }

  const draft: SharedDraft = {
    form,
    isWritten,
    isBack: computed(() => hasFormerChanges.value && isWritten.value),
    isSending: computed(() => awaited.value !== undefined),
    isTried,
    showWith(present) {
      emptyForm = present
      layOverEmptyForm(changes.value, untouched.value)
      hasFormerChanges.value = isWritten.value
    },
    begin(loaded) {
      if (!loaded) return layOverEmptyForm(changes.value, untouched.value)
      const wasWritten = isWritten.value
      const edited = withChanges(loaded, form.value, fieldsIn(untouched.value))
      record = snapshotOf(loaded)
      untouched.value = record
      form.value = edited
      // If the loaded record already holds all changes, they have arrived.
      if (wasWritten && !isWritten.value) isTried.value = false
    },
    clear() {
      awaited.value = undefined
      hasFormerChanges.value = false
      isTried.value = false
      form.value = record ? fieldsIn(record) : emptyForm()
      untouched.value = snapshotOf(form.value)
    },
    async keptUntil(request, isStillShown) {
      const sent = snapshotOf(changes.value)
      const wasTried = isTried.value
      awaited.value = sent
      // The page may be reloaded before there is an answer.
      isTried.value = true
      const answer = await request.then(accepted).catch((error: unknown) => {
        endWait(sent, wasTried || hasUnknownOutcome(error))
        throw error
      })
      if (!endWait(sent, false)) return answer
      hasFormerChanges.value = false
      if (record) {
        // Anything written since remains, as a change of the record that was saved.
        record = { ...untouched.value, ...sent }
        untouched.value = record
        return answer
      }
      const isAsSent = isSame(snapshotOf(changes.value), sent)
      if (!isAsSent) return answer
      untouched.value = { ...untouched.value, ...sent }
      // The screen that has sent the form empties it or closes. Any other screen would still show it as not sent.
      if (!isStillShown()) draft.clear()
      return answer
    },
  }
  // The draft outlives the screen that creates it, and so must the watcher that stores its changes.
  effectScope(true).run(() =>
    watch([changes, isTried], () => {
      if (drafts.get(key) !== draft) return
      const before = fieldsIn(pick(untouched.value, Object.keys(changes.value)))
      const isKept = isWritten.value || isTried.value
      keepWriting(key, isKept ? { changes: changes.value, before, tried: isTried.value } : {})
    }),
  )
  return draft
}

/**
 * Finds the draft with this key, or creates it. All screens share it, except while nobody is signed in: then each has
 * its own.
 */
function sharedDraft(key: string, emptyForm: () => FieldValues, like: FieldValues): SharedDraft {
  const draft = drafts.get(key) ?? createDraft(key, emptyForm, like)
  if (hasOwner()) drafts.set(key, draft)
  return draft
}

/** The draft that a key names. When the key changes, so does the draft. */
export function useDraftOf<Form extends object>(
  key: () => string,
  empty: () => Form,
  like?: Partial<Form>,
): Readonly<ShallowRef<Draft<Form>>>
// The caller's type tells which value belongs to which field. The code below treats all fields alike.
export function useDraftOf(key: () => string, empty: () => FieldValues, like: FieldValues = {}) {
  /** The draft on this screen, until the screen has gone. */
  let shown: Draft | undefined
  tryOnScopeDispose(() => (shown = undefined))

  function open(): Draft {
    const shared = sharedDraft(key(), empty, like)
    shared.showWith(empty)
    const own: Draft = { ...shared, keptUntil: (request) => shared.keptUntil(request, () => shown === own) }
    shown = own
    return own
  }
  const opened = shallowRef(open())
  watch(key, () => (opened.value = open()), { flush: 'sync' })
  return opened
}

/**
 * A form that keeps what was written in it: after a failure, after going away and back, after a reload of the page, and
 * after a session that ended meanwhile, for the same person. It is stored, so secrets don't belong in it. `like` gives a
 * sample entry for lists that begin empty and hold more than texts and numbers.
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
