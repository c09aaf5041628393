import type { Numeric } from './api'
import type { Bot } from './bot'
import type { DematAccount } from './demateAccount'
import type { BrokerFunds } from './liveTest'
import type { OrderManager } from './orderManager'
import type { ConversationStatus } from './support'
import type { UserRecord } from './user'

/** A user as the staff's screen about a single user shows one. */
export interface ViewedUser extends UserRecord {
  /** Whether e-mails can reach the user. */
  can_receive_mail?: boolean
  main_wallet_balance?: Numeric | null
  reward_wallet_balance?: Numeric | null
  demateAccounts?: Pick<DematAccount, 'id' | 'name'>[]
}

/** The results of a user's trades. Money in rupees. `totalLoss` is written without a minus. */
export interface UserTradeReport {
  totalTrades?: Numeric
  profitTrades?: Numeric
  lossTrades?: Numeric
  totalProfit?: Numeric
  totalLoss?: Numeric
  totalPnl?: Numeric
  /** In percent. */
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

/** The space that a user's records take up in the service's database. */
export interface StorageUsage {
  totalSizeFormatted?: string
  totalRows?: Numeric
  tables?: { table: string; rows?: Numeric; sizeFormatted?: string }[]
}

export interface UserViewData {
  user: ViewedUser
  /** Only the trades of today. */
  report?: UserTradeReport | null
  overallReport?: UserTradeReport | null
  bots?: Bot[] | null
  botsCount?: Numeric
  /** Only the latest trades. */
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

/** The funds that a user has at the broker. */
export interface UserFundsCheck {
  /** Whether the service could not ask the broker. `message` tells why. */
  error?: boolean
  message?: string
  /** The funds at the last check. */
  lastFunds?: {
    available_margin?: Numeric | null
    used_margin?: Numeric | null
    total_balance?: Numeric | null
    has_enough_funds?: boolean
    funds_error?: string | null
  } | null
  /** The present funds. */
  funds?: Partial<BrokerFunds> | null
}
