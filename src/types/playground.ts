import type { Numeric } from './api'

/** An option contract or an index, as the playgrounds offer it. */
export interface InstrumentRow {
  id: number
  /** The symbol by which requests name the instrument. */
  script: string
  name: string
  ltp?: Numeric | null
  is_index?: boolean
  /** "CE" or "PE", or empty for an index. */
  option_direction?: string | null
  strike_price?: Numeric | null
}

/** A broker account, which may belong to any user. */
export interface PlaygroundAccount {
  id: number
  name?: string | null
  /** The account's id at the broker. */
  provider_uid: string
  user_name?: string | null
  user_email?: string | null
  user_id: number
  is_admin?: boolean
}

/** The result of a call. A refusal has the same form. */
export interface PlaygroundExecuteResult {
  success: boolean
  /** The broker's answer. */
  data?: unknown
  error?: string | null
  error_class?: string | null
  execution_time_ms?: number | null
}

export interface PlaygroundOrder {
  demate_account_id: number
  derivative_script: string
  qty: Numeric
  transaction_type: 'BUY' | 'SELL'
  product: 'I' | 'D'
  order_type: 'MARKET' | 'LIMIT'
  price: Numeric
  trigger_price: Numeric
}

export interface PlaygroundOrderResult extends PlaygroundExecuteResult {
  order_id?: string | null
  routed_via?: 'proxy' | 'direct' | null
  /** The name of the order manager that has sent the order. */
  order_manager_name?: string | null
}

export interface PlaygroundOrderAttempt {
  id: number
  success: boolean
  derivative_name: string | null
  derivative_script: string | null
  routed_via: string | null
  order_id: string | null
  execution_time_ms: number | null
  request_payload: unknown
  response_data: unknown
  error_message: string | null
  created_at: string | null
}

export interface PlaygroundBot {
  id: number
  name: string
  availableBudget: Numeric | null
  maxBudget: Numeric | null
  botType: string | null
  isLive: boolean
  isSafeMode: boolean
  traderManagerId: number | null
  traderManagerName: string | null
  userName: string | null
}

export interface PlaygroundTrade {
  id: number
  is_trade_closed: boolean
  derivative_name: string | null
  open_ltp: Numeric | null
  close_ltp: Numeric | null
  total_pnl: Numeric | null
  has_profit: boolean
  created_at: string | null
}

/** The result of opening, testing or closing a trade. */
export interface TradeAnswer {
  success?: boolean
  error?: string | null
  trade?: { id: number; total_pnl?: Numeric | null } | null
  hub_check?: { can_open_trade?: boolean; [more: string]: unknown } | null
  [more: string]: unknown
}

export interface ParamSettings {
  /** "boolean" or "number". Any other type is a text. */
  type?: string
  label?: string
  placeholder?: string | null
  default?: unknown
}

/** The methods of the broker's interface, by category and key. */
export type CallCatalogue = Record<
  string,
  {
    label: string
    methods?: Record<
      string,
      { label: string; description?: string | null; params?: Record<string, ParamSettings> | null }
    > | null
  }
>

export interface BrokerCall {
  /** The method's key in the catalogue. */
  method: string
  account_id: number | null
  params: Record<string, unknown>
}
