import { reactive } from 'vue'
import { answerData } from '@/app/remoteCall'
import type { Field } from '@/shared/fields'
import { isRecord } from '@/shared/storedJson'
import { useAction } from '@/shared/useAction'
import { useLoad } from '@/shared/useLoad'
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

/**
 * A provider's settings as they were last loaded, none before that, and the way to change some of them. `save` is also
 * given what to tell when it is done.
 */
export function useProviderConfig<Change>({ prefix, initial, ...provider }: Provider<Change>) {
  async function fetchConfig(): Promise<ProviderConfig> {
    const settings = settingsIn(await provider.load(), prefix)
    return { ...(config.value ?? initial), ...settings }
  }

  const {
    data: config,
    loading,
    failed,
    load,
  } = useLoad<ProviderConfig | null>(fetchConfig, {
    initial: null,
    report: 'notice',
    failureText: () => 'Failed to load provider config',
  })

  const { run: save, busy: saving } = useAction<[change: Change, done: string], ActionAnswer>(provider.save, {
    done: (_answer, _change, done) => done,
    failed: () => 'Save failed',
    then: () => load(),
    recheck: () => load(),
  })

  return reactive({ config, loading, failed, load, save, saving })
}

/** Settings that only the service's own environment can change. */
export const readOnly = (keys: readonly string[]): Field[] =>
  keys.map((name) => ({ name, label: name, readonly: true }))
