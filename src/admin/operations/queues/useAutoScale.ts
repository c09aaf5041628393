import { shallowRef, watch } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { changedIn, readFirst } from '@/shared/forms/changes'
import { useDraft } from '@/shared/forms/useDraft'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { AutoScaleConfig, AutoScaleRunResult } from '@/types/queueWorkload'
import { readSettings, runNotice, settingsOf } from './autoScale'

async function fetchSettings(): Promise<AutoScaleConfig> {
  const settings = readSettings(answerData(await remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleConfig')))
  if (!settings) throw new Error('The answer holds no settings')
  return settings
}

/** Loads and saves the settings of the automatic scaling, with a draft over them, and starts runs. */
export function useAutoScale(loadWorkload: () => Promise<boolean>) {
  const draft = useDraft('auto-scale', () => settingsOf())
  const lastRun = shallowRef<AutoScaleRunResult | null>(null)

  const settings = useLoad<AutoScaleConfig | null>(fetchSettings, {
    initial: null,
    report: 'notice',
    failureText: always('Failed to load queue manager settings'),
  })
  watch(settings.data, (loaded) => loaded && draft.begin(loaded), { flush: 'sync' })

  /** Loads the stored settings and drops what was typed over them, but for what is typed during the load. */
  async function reset(): Promise<boolean> {
    const before = { ...draft.form.value }
    const isLoaded = await settings.load()
    if (!isLoaded) return false
    const writtenSince = changedIn(draft.form.value, before)
    draft.clear()
    draft.form.value = { ...draft.form.value, ...writtenSince }
    return true
  }

  const save = useAction(
    async () => {
      draft.begin(await readFirst(fetchSettings()))
      const data = draft.form.value
      return draft.keptUntil(remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleConfigUpdate', { data }))
    },
    {
      done: 'Auto-scale settings saved',
      failed: always('Failed to save auto-scale settings'),
      repeatable: true,
      shows: settings.load,
    },
  )

  const { run, busy: isRunning } = useAction(
    async (isDry: boolean) => {
      const data = { dry_run: isDry }
      const answer = await remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleRun', { data })
      return answerData(answer)
    },
    {
      failed: always('Auto-scale run failed'),
      done: (result, isDry) => runNotice(isRecord(result) ? result : {}, isDry),
      then: (result) => (lastRun.value = isRecord(result) ? result : null),
      shows: loadWorkload,
    },
  )

  return { draft, lastRun, settings, reset, save, run, isRunning }
}
