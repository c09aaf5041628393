import { ref } from 'vue'
import { answerFields, answerRows, remoteCall } from '@/app/remoteCall'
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

  const daily = useLoad<BotDailyReport[]>(async () => answerRows(await remoteCall('bot', 'botDailyReports', of)), rows)
  const timeLogs = useLoad<BotTimeLogPoint[]>(
    async () => answerRows(await remoteCall('bot', 'botTimeLogs', { data: { botId, timeRange: timeRange.value } })),
    rows,
  )
  const weekdays = useLoad<ProfitabilityBucket[]>(
    async () => answerRows(await remoteCall('bot', 'botDayOfWeekProfitability', of)),
    rows,
  )
  const monthDays = useLoad<ProfitabilityBucket[]>(
    async () => answerRows(await remoteCall('bot', 'botMonthDayProfitability', of)),
    rows,
  )
  const markets = useLoad<MarketDayAnalysis>(
    async () => {
      const { dayOfWeek, monthDay } = answerFields(await remoteCall('bot', 'botMarketWiseDayAnalysis', of))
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
