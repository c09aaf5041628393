import { computed, ref, shallowRef, watch } from 'vue'
import { answerData, remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/notify'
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
      then(answer) {
        const stored = isRecord(answer) && 'config' in answer ? readSettings(answer) : null
        if (stored) form.value = stored
      },
    },
  )

  /** The queues load, to show what a run has changed. */
  const isFollowed = ref(false)
  const { run, busy } = useAction(
    async (isDry: boolean) => {
      const data = { dry_run: isDry }
      const answer = await remoteCall('admin', 'adminQueueWorkerWorkloadAutoScaleRun', { data })
      return answerData<AutoScaleRunResult>(answer)
    },
    {
      failed: () => 'Auto-scale run failed',
      then(result, isDry) {
        lastRun.value = isRecord(result) ? result : null
        notify(...runNotice(lastRun.value ?? {}, isDry))
        isFollowed.value = true
        void loadWorkload().finally(() => (isFollowed.value = false))
      },
      recheck: loadWorkload,
    },
  )

  const isRunning = computed(() => busy.value || isFollowed.value)

  return { form, lastRun, settings, save, run, isRunning }
}
