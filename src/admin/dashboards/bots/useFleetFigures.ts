import { computed, ref, watch, type Ref } from 'vue'
import { answerData, answerRows, remoteCall } from '@/app/remoteCall'
import { isRecord } from '@/shared/answers/rows'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import type { ProfitableDaysBot, SafeModeSpikes } from '@/types/fleet'
import type { TodaysBots, TradeSummary } from '@/types/platform'
import type { DayReport } from '@/types/tradeReports'
import { fetchTradeSummary, knownFields, noChoice, type Known } from '../widgets/usePlatformSummary'
import { useFigures, type Figures } from '../widgets/useFigures'
import { rankBots } from './ranking'

const MOST_BOTS = 200
const BEST = 10

/**
 * Loads the results of the last days. The service sends the list as the answer itself, in its `reports` or in its
 * `data`.
 */
async function loadDailyReports(days: number): Promise<DayReport[]> {
  const answer = answerData<unknown>(await remoteCall('admin', 'dailyReports', { data: { days } }))
  const lists = isRecord(answer) ? [answer.reports, answer.data] : [answer]
  const rows = lists.find((list): list is DayReport[] => Array.isArray(list))
  if (!rows) throw new Error('The answer holds no days')
  return rows
}

async function loadSafeModeSpikes(days: number): Promise<Known<SafeModeSpikes>> {
  const spikes = knownFields(await remoteCall('admin', 'safeModeSpikes', { data: { days } }))
  if (!Array.isArray(spikes.buckets)) throw new Error('The answer holds no spikes')
  return spikes
}

async function loadProfitableDaysBots(): Promise<ProfitableDaysBot[]> {
  const { bots } = knownFields(await remoteCall('admin', 'mostProfitableDaysBots', { data: { limit: BEST } }))
  return Array.isArray(bots) ? bots : []
}

const loadBotLists = async () => answerRows(await remoteCall('bot', 'botList', { perPage: MOST_BOTS }))

const loadTodayBotList = async () =>
  rankBots(answerRows(await remoteCall('bot', 'botList', { perPage: MOST_BOTS, for: 'today' })))

/** Makes a function that chooses a period. Choosing the present period again loads its figures again. */
const chooser = (period: Ref<number>, figures: Figures<unknown>) => (wanted: number) => {
  if (period.value === wanted) void figures.load()
  else period.value = wanted
}

/** The figures of the bot dashboard. Each part loads, and may fail, by itself. */
export function useFleetFigures() {
  const days = ref(14)
  const spikeDays = ref(1)
  useKeptChoice('days of results', days)
  useKeptChoice('days of safe mode', spikeDays)

  const summary: Figures<Known<TradeSummary>> = useFigures<Known<TradeSummary>>(
    noChoice,
    () => fetchTradeSummary(summary.data),
    { label: 'Failed to load bot dashboard stats' },
  )
  const daily = useFigures(days, () => loadDailyReports(days.value), { label: 'Failed to load daily reports' })
  const spikes = useFigures(spikeDays, () => loadSafeModeSpikes(spikeDays.value), {
    label: 'Failed to load safe mode spikes',
  })
  const today: Figures<Partial<TodaysBots>> = useFigures<Partial<TodaysBots>>(
    noChoice,
    async () => knownFields(await remoteCall('admin', 'todayReport')).bots ?? today.data,
    { label: 'Failed to load today report' },
  )
  const bots = useFigures(noChoice, loadBotLists, { label: 'Failed to load bot list' })
  const todaysRanking = useFigures(noChoice, loadTodayBotList, {
    label: 'Failed to load today bot list',
    immediate: false,
  })
  // Today's ranking waits for the list of all bots: both requests are heavy for the service.
  watch(
    () => bots.loadedAt,
    (loadedAt) => loadedAt && todaysRanking.load(),
    { flush: 'sync' },
  )
  const profitableDays = useFigures(noChoice, loadProfitableDaysBots, {
    label: 'Failed to load most profitable days bots',
  })

  const all = [summary, daily, spikes, today, bots, profitableDays]
  const busy = computed(() => [...all, todaysRanking].some(({ loading }) => loading))
  /** Whether the dashboard loads for the first time and has nothing to show yet. */
  const isOpening = computed(() => busy.value && all.every(({ data }) => !data))
  const refresh = () => Promise.all(all.map((figures) => figures.load()))

  return {
    days,
    chooseDays: chooser(days, daily),
    spikeDays,
    chooseSpikeDays: chooser(spikeDays, spikes),
    busy,
    isOpening,
    refresh,
    summary,
    daily,
    spikes,
    today,
    bots,
    todaysRanking,
    profitableDays,
  }
}
