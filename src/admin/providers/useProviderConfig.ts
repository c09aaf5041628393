import { reactive, shallowRef, watch } from 'vue'
import { answerData } from '@/app/remoteCall'
import { isRecord } from '@/shared/answers/rows'
import { readFirst, withChanges } from '@/shared/forms/changes'
import type { Field } from '@/shared/forms/fields'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { ActionAnswer } from '@/types/api'
import type { ProviderConfig } from '@/types/provider'

interface Provider<Change> {
  /** What its settings begin with. */
  prefix: string
  /** Settings that aren't empty where the service leaves them out. */
  initial?: ProviderConfig
  load: () => Promise<unknown>
  save: (change: Change) => Promise<ActionAnswer>
}

/**
 * The settings in an answer. Without any that begins as told it counts as a failure: a form would show all of them as
 * empty, and saving it would empty them.
 */
export function settingsIn(answer: unknown, prefix: string): ProviderConfig {
  const settings = answerData(answer)
  if (isRecord(settings) && Object.keys(settings).some((key) => key.startsWith(prefix))) return settings
  throw new Error('The answer holds no settings')
}

/** Either a change by itself, or what the form comes to once it is laid over the present settings. */
type Step<Change> = { change: Change } | { changeIn: (settings: ProviderConfig) => Change; entered: ProviderConfig }

/**
 * A provider's settings, none before they have loaded, with what has been typed over them, and the ways to change some.
 * Both are also given what to tell when it is done.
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
    failureText: () => 'Failed to load provider config',
  })

  const config = shallowRef<ProviderConfig | null>(null)
  // What is typed but not saved outlives the load that follows another step.
  watch(stored, (present, before) => (config.value = present && withChanges(present, config.value ?? {}, before)), {
    flush: 'sync',
  })
  async function refresh(): Promise<void> {
    if (await load()) config.value = stored.value
  }

  /** In sight it would take the fields from under whoever types. */
  const reload = () => load({ silent: true })

  const { run, busy: saving } = useAction<[step: Step<Change>, done: string], ActionAnswer>(
    async (step) => {
      if ('change' in step) return provider.save(step.change)
      const before = stored.value
      return provider.save(step.changeIn(withChanges(await readFirst(fetchConfig()), step.entered, before)))
    },
    {
      done: (_answer, _step, done) => done,
      failed: () => 'Save failed',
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

/** Settings that only the service's own environment can change. */
export const readOnly = (keys: readonly string[]): Field[] =>
  keys.map((name) => ({ name, label: name, readonly: true }))
