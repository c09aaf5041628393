import { tryOnScopeDispose } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/notify'
import type { LoadContext } from '@/shared/useLoad'
import type { TodayReport, TradeSummary } from '@/types/platform'
import type { Data } from '@/types/remote/answers'
import { useFigures } from '../widgets/useFigures'

export const RANGES = [
  { value: 7, label: '7D' },
  { value: 30, label: '30D' },
  { value: 90, label: '90D' },
]

const nothing = () => null

/** What is sent as null is as good as left out. */
function known<Fields extends object>(fields: Fields): Fields {
  for (const name in fields) if (fields[name] === null) Reflect.deleteProperty(fields, name)
  return fields
}

/** All that the dashboard shows: a summary first, then the parts side by side, each of which may fail by itself. */
export function usePlatformFigures() {
  const days = ref(30)
  const loadedAt = shallowRef<Date>()
  const loadingParts = ref(false)
  /** The load of the parts that follows the newest summary. */
  let round: Promise<void> | undefined
  let gone = false
  tryOnScopeDispose(() => (gone = true))

  const summary = useFigures<Partial<TradeSummary>>(nothing, fetchSummary, {
    report: 'notice',
    label: 'Failed to load user dashboard stats',
    failureText: () => 'Failed to load dashboard',
  })

  /** The parts follow. An empty answer leaves what is shown, and nothing else is asked for. */
  async function fetchSummary({ isWanted }: LoadContext): Promise<Partial<TradeSummary> | null> {
    const answer = answerFields<TradeSummary>(await remoteCall('admin', 'systemTradeSummary'))
    round = undefined
    if (answer.totalUsers === undefined) return summary.data
    if (isWanted()) round = loadParts()
    return answer
  }

  const part = <T extends object>(name: string, fetcher: () => Promise<Data<T>>, choice: () => unknown = nothing) =>
    useFigures(choice, async () => known(answerFields<T>(await fetcher())), {
      immediate: false,
      label: `Failed to load ${name}`,
    })

  const today = useFigures<Partial<TodayReport>>(nothing, fetchToday, {
    immediate: false,
    label: "Failed to load today's report",
  })

  /** Lists that an answer leaves out stay as they were. */
  async function fetchToday(): Promise<Partial<TodayReport>> {
    const { topProfitUsers, topLossUsers } = today.data ?? {}
    const answer = known(answerFields<TodayReport>(await remoteCall('admin', 'todayReport')))
    return { topProfitUsers, topLossUsers, ...answer }
  }

  const inRange = () => days.value
  const parts = {
    today,
    growth: part('user growth', () => remoteCall('admin', 'userGrowthStats', { days: days.value }), inRange),
    onboarding: part('onboarding figures', () => remoteCall('admin', 'userOnboardingStats')),
    channels: part('channels', () => remoteCall('admin', 'userChannelBreakdown')),
    places: part('places', () => remoteCall('admin', 'userGeoStats')),
    newest: part('recent users', () => remoteCall('admin', 'recentUsers')),
    logins: part('recent logins', () => remoteCall('admin', 'recentLogins')),
    activity: part('user activity', () => remoteCall('admin', 'userActivityChart', { days: days.value }), inRange),
    declined: part('declined signups', () => remoteCall('admin', 'declinedSignupStats')),
  }

  async function loadParts(): Promise<void> {
    loadingParts.value = true
    await Promise.all(Object.values(parts).map((figures) => figures.load()))
    loadingParts.value = false
    loadedAt.value = new Date()
  }

  async function refresh(): Promise<void> {
    if (!(await summary.load()) || !round) return
    await round
    if (gone) return
    const all = Object.values(parts)
    const failed = all.filter((figures) => figures.failed).length
    if (failed) notify('negative', `${failed} of ${all.length} parts could not be refreshed`)
    else notify('positive', 'Dashboard refreshed', { timeout: 1500 })
  }

  return { days, summary, parts, loadedAt, loadingParts, refresh }
}

export type PlatformParts = ReturnType<typeof usePlatformFigures>['parts']
