import type { Numeric } from './api'
import type { Bot } from './bot'
import type { DematAccount } from './demateAccount'
import type { BrokerFunds } from './liveTest'
import type { OrderManager } from './orderManager'
import type { ConversationStatus } from './support'
import type { UserRecord } from './user'

/** A user as the staff's screen about that user shows one. */
export interface ViewedUser extends UserRecord {
  /** Whether e-mails reach the user. */
  can_receive_mail?: boolean
  main_wallet_balance?: Numeric | null
  reward_wallet_balance?: Numeric | null
  demateAccounts?: Pick<DematAccount, 'id' | 'name'>[]
}

/** Totals of a user's trades. Money in rupees; `totalLoss` has no sign. */
export interface UserTradeReport {
  totalTrades?: Numeric
  profitTrades?: Numeric
  lossTrades?: Numeric
  totalProfit?: Numeric
  totalLoss?: Numeric
  totalPnl?: Numeric
  /** Percent. */
  winRate?: Numeric
  averagePnlPerTrade?: Numeric
  totalBrokerage?: Numeric
}

export interface RecentTrade {
  id: number
  totalPNL?: Numeric | null
  derivativeName?: string | null
  botName?: string | null
  created_at?: string | null
}

/** What a user takes up in the service's database. */
export interface StorageUsage {
  totalSizeFormatted?: string
  totalRows?: Numeric
  tables?: { table: string; rows?: Numeric; sizeFormatted?: string }[]
}

export interface UserViewData {
  user: ViewedUser
  /** Of today. */
  report?: UserTradeReport | null
  overallReport?: UserTradeReport | null
  bots?: Bot[] | null
  botsCount?: Numeric
  /** The latest ones. */
  trades?: RecentTrade[] | null
  orderManagers?: OrderManager[] | null
  storage?: StorageUsage | null
}

export interface UserTroubleshootData {
  tokenCount?: Numeric
  tokens?: {
    id: number
    name: string
    abilities?: string[] | null
    last_used_at?: string | null
    last_used_at_display?: string
  }[]
  open_conversations_count?: Numeric
  total_conversations_count?: Numeric
  support_conversations?: {
    id: number
    subject?: string | null
    status: ConversationStatus
    updated_at_display?: string
    latest_message?: string | null
  }[]
  recent_activity?: { id: number; type?: string | null; path?: string | null; occurred_at_display?: string }[]
}

/** What a user has at the broker. */
export interface UserFundsCheck {
  /** The look-up failed on the service's side; `message` says why. */
  error?: boolean
  message?: string
  /** What the last check found. */
  lastFunds?: {
    available_margin?: Numeric | null
    used_margin?: Numeric | null
    total_balance?: Numeric | null
    has_enough_funds?: boolean
    funds_error?: string | null
  } | null
  /** What there is now. */
  funds?: Partial<BrokerFunds> | null
}
