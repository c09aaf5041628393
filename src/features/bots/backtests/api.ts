import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import type { BacktestOptions, BacktestRun, NewBacktest } from '@/types/backtest'

export const fetchBacktests = async (): Promise<readonly BacktestRun[]> =>
  recordsOf((await pathCall('GET /backtests')).data)

export async function fetchOptions(): Promise<BacktestOptions> {
  const { dates, bots, replay_enabled } = await pathCall('GET /backtests/options')
  return { dates: recordsOf(dates), bots: recordsOf(bots), replay_enabled: replay_enabled === true }
}

/** Fetches one run with its trades, which the list leaves out. */
export async function fetchBacktest(id: number): Promise<BacktestRun> {
  const { data } = await pathCall('GET /backtests/:id', { at: { id } })
  if (!data) throw new Error('The answer holds no backtest')
  return data
}

export const startBacktest = (wanted: NewBacktest) => pathCall('POST /backtests', { body: wanted })
export const stopBacktest = ({ id }: BacktestRun) => pathCall('POST /backtests/:id/stop', { at: { id } })
export const deleteBacktest = ({ id }: BacktestRun) => pathCall('DELETE /backtests/:id', { at: { id } })
