import type { DateScope, Numeric } from '../../api'
import type { Bot, BotSaveAnswer } from '../../bot'
import type { DematAccount } from '../../demateAccount'
import type { MarketKey } from '../../market'
import type { Data, Paged } from '../answers'

/** A bot of any user, with its owner. */
export interface AdminBotRow extends Omit<Bot, 'userId' | 'userName' | 'userEmail'> {
  userId?: number | null
  userName?: string | null
  userEmail?: string | null
  /** In percent. */
  winRate?: Numeric | null
}

/** The numbers of the bots that pass the filters, and the result of their closed trades in rupees. */
export interface BotFleetSummary {
  total: Numeric
  active: Numeric
  live: Numeric
  safeMode: Numeric
  withOpenTrades: Numeric
  bookedPnl: Numeric
}

type YesOrNo = 'true' | 'false'

export interface AdminBotFilters {
  /** Searches in the names and ids of bots, and in the names of their owners. */
  search?: string
  userId?: number
  statusFilter?: YesOrNo
  enableMarket?: MarketKey
  isLiveFilter?: YesOrNo
  safeModeFilter?: YesOrNo
  pnlFilter?: 'profit' | 'loss' | 'breakeven'
  hasTrade?: YesOrNo
  userSubscriptionFilter?: 'paid' | 'free'
  for?: DateScope
  from?: string
  to?: string
  includeLockedInactiveUsers?: boolean
}

interface AdminBotListArgs extends Omit<AdminBotFilters, 'statusFilter'> {
  statusFilter?: YesOrNo | true
  /** At most 10,000. */
  per_page: number
  page?: number
  sortBy?: 'id' | 'name' | 'totalPnL' | 'winRate' | 'totalTrades' | 'openTrades'
  sortOrder?: 'asc' | 'desc'
}

/** The search of a picker. The answer always contains the chosen entry, even if the text doesn't match it. */
export interface ChoiceArgs {
  search?: string
  selectedId?: number
  limit: number
}

export interface UserChoice {
  id: number
  name?: string
  email?: string
}

/** Requests of the staff about the bots of all users. */
export interface AdminBotMethods {
  adminBotsList: (body: AdminBotListArgs) => Paged<AdminBotRow>
  adminBotsSummary: (body?: AdminBotFilters) => Data<BotFleetSummary>
  getUsersWithBots: (body: ChoiceArgs) => Data<UserChoice[]>
  getAllBots: (body: ChoiceArgs) => Data<Pick<Bot, 'id' | 'name'>[]>
  updateUserBot: (body: { data: { botId: number; botData: Partial<Bot> } }) => BotSaveAnswer
  getUserDemateAccounts: (body: { userId: number } | { data: { userId: number } }) => Data<DematAccount[]>
}
