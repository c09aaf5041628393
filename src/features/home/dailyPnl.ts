import { readDailyPnl } from '@/features/reports/widgets/dailyPnl'
import { answerOf } from '@/features/reports/widgets/reportAnswer'
import { useReportStore } from '@/stores/reportStore'

function resultsIn(report: object) {
  const { days, sums, summary } = readDailyPnl(answerOf(report))
  return { dailyPnl: days, cumulativePnl: sums, totalPnl: summary.total_pnl }
}

export const noDailyPnl = resultsIn({})

/** Loads the result of each day since the first trade. */
export const fetchDailyPnl = async () => resultsIn(await useReportStore().fetchReportData('daily-pnl'))
