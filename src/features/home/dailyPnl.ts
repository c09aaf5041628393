import { toNumber } from '@/shared/formatters'
import { useReportStore } from '@/stores/reportStore'
import type { DailyPnlReport } from '@/types/report'

const listIn = <Row>(list?: Row[] | null): Row[] => (Array.isArray(list) ? list : [])

function readDailyPnl({ summary, chartData }: DailyPnlReport) {
  return {
    dailyPnl: listIn(chartData?.dailyPnl),
    cumulativePnl: listIn(chartData?.cumulativePnl),
    totalPnl: toNumber(summary?.total_pnl),
  }
}

export const noDailyPnl = readDailyPnl({})

/** The result of each day since the first trade. */
export const fetchDailyPnl = async () => readDailyPnl(await useReportStore().fetchReportData('daily-pnl'))
