import { ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad } from '@/shared/loads/useLoad'
import type { BotDailyReport, BotTimeLogPoint, MarketDayAnalysis, ProfitabilityBucket } from '@/types/botReports'
import type { TimeRange } from '@/types/market'

/** Loads the series behind a bot's charts. Each fills its own chart, so that a slow one holds up no other. */
export function useBotReports(botId: number) {
  const of = { data: { botId } }
  const onDemand = { immediate: false, onFailure: 'empty' } as const
  const rows = { ...onDemand, initial: [] }
  const timeRange = ref<TimeRange>('15min')
  useKeptChoice('range of the timeline', timeRange)

  const daily = useLoad<BotDailyReport[]>(
    async () => recordsOf((await remoteCall('bot', 'botDailyReports', of)).data),
    rows,
  )
  const timeLogs = useLoad<BotTimeLogPoint[]>(
    async () =>
      recordsOf((await remoteCall('bot', 'botTimeLogs', { data: { botId, timeRange: timeRange.value } })).data),
    rows,
  )
  const weekdays = useLoad<ProfitabilityBucket[]>(
    async () => recordsOf((await remoteCall('bot', 'botDayOfWeekProfitability', of)).data),
    rows,
  )
  const monthDays = useLoad<ProfitabilityBucket[]>(
    async () => recordsOf((await remoteCall('bot', 'botMonthDayProfitability', of)).data),
    rows,
  )
  const markets = useLoad<MarketDayAnalysis>(
    async () => {
      const { dayOfWeek, monthDay } = (await remoteCall('bot', 'botMarketWiseDayAnalysis', of)).data ?? {}
      return { dayOfWeek: recordsOf(dayOfWeek), monthDay: recordsOf(monthDay) }
    },
    { ...onDemand, initial: {} },
  )

  function load(): void {
    for (const report of [daily, timeLogs, weekdays, monthDays, markets]) void report.load()
  }

  function changeRange(range: TimeRange): void {
    timeRange.value = range
    void timeLogs.load()
  }

  return { daily, timeLogs, weekdays, monthDays, markets, timeRange, load, changeRange }
}
