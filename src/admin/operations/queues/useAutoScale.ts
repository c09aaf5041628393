import { ref, shallowRef, watch } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { isRecord } from '@/shared/storedJson'
import { useAction } from '@/shared/useAction'
import { useLoad } from '@/shared/useLoad'
import type { AutoScaleConfig, AutoScaleRunResult } from '@/types/queueWorkload'
import { readSettings, runNotice } from './autoScale'

/** The settings of the automatic scaling, as loaded and then edited, and its runs. */
export function useAutoScale(loadWorkload: () => Promise<boolean>) {
  /** None until they have been loaded, so that nothing can be saved over them. */
  const form = ref<AutoScaleConfig | null>(null)
  const lastRun = shallowRef<AutoScaleRunResult | null>(null)

  const settings = useLoad(
    async () => readSettings(answerData(await remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleConfig'))),
    { initial: null, report: 'notice', failureText: () => 'Failed to load queue manager settings' },
  )
  watch(settings.data, (loaded) => {
    if (loaded) form.value = { ...loaded }
  })

  const save = useAction(
    async (data: AutoScaleConfig) =>
      answerData<unknown>(await remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleConfigUpdate', { data })),
    {
      done: 'Auto-scale settings saved',
      failed: () => 'Failed to save auto-scale settings',
      repeatable: true,
      then(answer, sent) {
        const stored = isRecord(answer) && 'config' in answer ? readSettings(answer) : null
        // What has been typed meanwhile stays.
        if (stored && JSON.stringify(form.value) === JSON.stringify(sent)) form.value = stored
      },
    },
  )

  const { run, busy: isRunning } = useAction(
    async (isDry: boolean) => {
      const data = { dry_run: isDry }
      const answer = await remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleRun', { data })
      return answerData<AutoScaleRunResult>(answer)
    },
    {
      failed: () => 'Auto-scale run failed',
      done: (result, isDry) => runNotice(isRecord(result) ? result : {}, isDry),
      then(result) {
        lastRun.value = isRecord(result) ? result : null
        void loadWorkload()
      },
      recheck: loadWorkload,
    },
  )

  return { form, lastRun, settings, save, run, isRunning }
}
