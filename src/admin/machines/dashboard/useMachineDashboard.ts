import { computed, ref } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import type { MachineDashboardHistory, MachineDashboardSnapshot } from '@/types/machineDashboard'
import { readSources } from './figures'

interface Loaded {
  snapshot: MachineDashboardSnapshot
  history: NonNullable<MachineDashboardHistory['history']>
  /** How many hours back the history goes. */
  hours: number
}

/** Loads how both parts of the service do now, and how they did over the chosen hours. */
export function useMachineDashboard() {
  const wantedHours = ref(24)
  useKeptChoice('hours of history', wantedHours)

  const { data, loading, failed, load } = useLoad<Loaded | null>(
    async (): Promise<Loaded> => {
      const wanted = wantedHours.value
      const [now, before] = await Promise.all([
        remoteCall('admin', 'adminMachineDashboard'),
        remoteCall('admin', 'adminMachineDashboardHistory', { data: { hours: wanted } }),
      ])
      const snapshot = answerFields(now)
      const { history } = answerFields(before)
      if (history) return { snapshot, history, hours: wanted }
      // An answer without a history leaves the one on screen.
      return { snapshot, history: data.value?.history ?? {}, hours: data.value?.hours ?? wanted }
    },
    { initial: null, report: 'notice', failureText: 'Failed to load machine dashboard' },
  )

  function chooseHours(wanted: number): void {
    wantedHours.value = wanted
    void load()
  }

  /** The hours of the history on screen: another choice counts once its history has loaded. */
  const hours = computed(() => data.value?.hours ?? wantedHours.value)
  const sources = computed(() => readSources(data.value?.snapshot ?? {}, data.value?.history ?? {}))
  return { data, sources, hours, chooseHours, loading, failed, load }
}
