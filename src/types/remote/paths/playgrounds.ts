import type {
  BrokerCall,
  CallCatalogue,
  InstrumentRow,
  PlaygroundAccount,
  PlaygroundBot,
  PlaygroundExecuteResult,
  PlaygroundOrder,
  PlaygroundOrderAttempt,
  PlaygroundOrderResult,
  PlaygroundTrade,
  TradeAnswer,
} from '../../playground'
import type { TraderManager } from '../../traderManager'
import type { LastPaged, PageQuery } from '../answers'

/** The beginning of the paths of each playground. All three have their own requests for instruments. */
export type PlaygroundBase = `/admin/${'order-manager' | 'trade-manager' | 'upstox'}-playground`
/** The playgrounds that work with broker accounts. */
export type AccountsBase = Exclude<PlaygroundBase, '/admin/trade-manager-playground'>

interface InstrumentsAnswer {
  derivatives?: InstrumentRow[] | null
}

type InstrumentPaths = Record<
  `GET ${PlaygroundBase}/derivatives/suggestions`,
  (query: { limit: number }) => InstrumentsAnswer
> &
  Record<`GET ${PlaygroundBase}/derivatives/search`, (query: { q: string; limit: number }) => InstrumentsAnswer>

type AccountPaths = Record<`GET ${AccountsBase}/accounts`, () => { accounts?: PlaygroundAccount[] | null }>

interface TradeOrder {
  bot_id: number
  derivative_script: string
}

/**
 * Requests of the playgrounds, in which staff try out parts of the service. A refusal has the same form as an answer.
 */
export interface PlaygroundPaths extends InstrumentPaths, AccountPaths {
  'GET /admin/order-manager-playground/history': (query: PageQuery) => LastPaged<PlaygroundOrderAttempt> & {
    total?: number | null
  }
  'POST /admin/order-manager-playground/execute': (
    order: Omit<PlaygroundOrder, 'demate_account_id'> & { demate_account_id: number | null },
  ) => PlaygroundOrderResult

  'GET /admin/trade-manager-playground/bots': () => { bots?: PlaygroundBot[] | null }
  'GET /admin/trade-manager-playground/trades': (query: { limit: number; bot_id?: number }) => {
    trades?: PlaygroundTrade[] | null
  }
  'GET /admin/trade-manager-playground/trader-manager/:id': () => { trader_manager?: TraderManager | null }
  'POST /admin/trade-manager-playground/open-trade': (
    order: TradeOrder & { unit: number; type: 'buy' | 'sell' },
  ) => TradeAnswer
  'POST /admin/trade-manager-playground/test-trade': (order: TradeOrder) => TradeAnswer
  'POST /admin/trade-manager-playground/close-trade': (order: { trade_id: number }) => TradeAnswer
  'DELETE /admin/trade-manager-playground/trades/:id': () => TradeAnswer
  'DELETE /admin/trade-manager-playground/trades': (query: { bot_id?: number }) => { message?: string }

  'GET /admin/upstox-playground/methods': () => { categories?: CallCatalogue | null }
  'GET /admin/upstox-playground/derivatives/defaults': () => {
    defaults?: { indices?: InstrumentRow[]; options?: InstrumentRow[] } | null
  }
  'POST /admin/upstox-playground/execute': (call: BrokerCall) => PlaygroundExecuteResult
}
