import { reactive, shallowRef, watch } from 'vue'
import { answerData } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { readFirst, withChanges } from '@/shared/forms/changes'
import type { Field } from '@/shared/forms/fields'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { ActionAnswer } from '@/types/api'
import type { ProviderConfig } from '@/types/provider'

interface Provider<Change> {
  /** The beginning of the names of all the provider's settings, such as "CREEM_". */
  prefix: string
  /** Values for settings that the service may leave out. */
  initial?: ProviderConfig
  load: () => Promise<unknown>
  save: (change: Change) => Promise<ActionAnswer>
}

/**
 * Reads the settings from an answer. One without any key that begins with `prefix` counts as a failure: the form would
 * show all settings as empty, and saving it would empty them.
 */
function settingsIn(answer: unknown, prefix: string): ProviderConfig {
  const settings = answerData(answer)
  if (isRecord(settings) && Object.keys(settings).some((key) => key.startsWith(prefix))) return settings
  throw new Error('The answer holds no settings')
}

/** What to save: either a change as it is, or one made from the form once that is laid over the present settings. */
type Step<Change> = { change: Change } | { changeIn: (settings: ProviderConfig) => Change; entered: ProviderConfig }

/**
 * The settings of a payment provider, and the ways to change them. `config` is null until they have loaded; then it
 * holds them with what has been typed over them. `save` sends a single change, `saveForm` the form, and `done` is the
 * notice after a success.
 */
export function useProviderConfig<Change>({ prefix, initial, ...provider }: Provider<Change>) {
  async function fetchConfig(): Promise<ProviderConfig> {
    const settings = settingsIn(await provider.load(), prefix)
    return { ...(stored.value ?? initial), ...settings }
  }

  const {
    data: stored,
    loading,
    failed,
    load,
  } = useLoad<ProviderConfig | null>(fetchConfig, {
    initial: null,
    report: 'notice',
    failureText: always('Failed to load provider config'),
  })

  const config = shallowRef<ProviderConfig | null>(null)
  // Typed text that isn't saved yet outlives the load that follows another step.
  watch(
    stored,
    (present, before) => {
      config.value = present && withChanges(present, config.value ?? {}, before)
    },
    { flush: 'sync' },
  )
  async function refresh(): Promise<void> {
    if (await load()) config.value = stored.value
  }

  /** A load that isn't silent would hide the fields while somebody types. */
  const reload = () => load({ silent: true })

  const { run, busy: saving } = useAction<[step: Step<Change>, done: string], ActionAnswer>(
    async (step) => {
      if ('change' in step) return provider.save(step.change)
      const before = stored.value
      return provider.save(step.changeIn(withChanges(await readFirst(fetchConfig()), step.entered, before)))
    },
    {
      done: (_answer, _step, done) => done,
      failed: always('Save failed'),
      then(_answer, step) {
        if ('entered' in step) stored.value = step.entered
      },
      shows: reload,
    },
  )
  const save = (change: Change, done: string) => run({ change }, done)
  const saveForm = (changeIn: (settings: ProviderConfig) => Change, done: string) =>
    run({ changeIn, entered: { ...config.value } }, done)

  return reactive({ config, loading, failed, load, reload, refresh, save, saveForm, saving })
}

/** Fields for settings that only the server's own environment can change. */
export const readOnly = (keys: readonly string[]): Field[] =>
  keys.map((name) => ({ name, label: name, readonly: true }))
