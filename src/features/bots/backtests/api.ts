import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import type { ActionAnswer } from '@/types/api'
import type { BacktestOptions, BacktestRun, NewBacktest } from '@/types/backtest'

const address = (path = '') => serviceAddress(`/api/v1/backtests${path}`)

export async function fetchBacktests(): Promise<readonly BacktestRun[]> {
  const answer = await http.get<{ data?: BacktestRun[] }>(address())
  return answer.data.data ?? []
}

export async function fetchOptions(): Promise<BacktestOptions> {
  const { data } = await http.get<Partial<BacktestOptions>>(address('/options'))
  return { dates: data.dates ?? [], bots: data.bots ?? [], replay_enabled: data.replay_enabled === true }
}

/** A single run tells its trades too. */
export async function fetchBacktest(id: number): Promise<BacktestRun> {
  const { data } = await http.get<{ data?: BacktestRun }>(address(`/${id}`))
  if (!data.data) throw new Error('The answer holds no backtest')
  return data.data
}

export const startBacktest = async (wanted: NewBacktest) => (await http.post<ActionAnswer>(address(), wanted)).data
export const stopBacktest = async ({ id }: BacktestRun) =>
  (await http.post<ActionAnswer>(address(`/${id}/stop`), {})).data
export const deleteBacktest = async ({ id }: BacktestRun) => (await http.delete<ActionAnswer>(address(`/${id}`))).data
