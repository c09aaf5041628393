import type { ActionAnswer } from '../../api'
import type { BacktestOptions, BacktestRun, NewBacktest } from '../../backtest'
import type { Data } from '../answers'

export interface BacktestPaths {
  'GET /backtests': () => Data<BacktestRun[]>
  'GET /backtests/options': () => Partial<BacktestOptions>
  /** Unlike the list, a single backtest comes with its trades. */
  'GET /backtests/:id': () => Data<BacktestRun>
  'POST /backtests': (wanted: NewBacktest) => ActionAnswer
  'POST /backtests/:id/stop': () => ActionAnswer
  'DELETE /backtests/:id': () => ActionAnswer
}
