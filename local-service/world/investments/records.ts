import type { InvestmentBotConfig, InvestmentPlanStatus, InvestmentSeatMode } from '@/types/investment'
import type { BotRecord } from '../bots'

/** An account that carries the trading of plans. Its bots belong to whoever owns the broker account. */
export interface InvestmentAccount {
  id: number
  label: string
  demateName: string
  brokerAccountId: number
  isActive: boolean
  createdAt: number
}

export interface PlanRecord {
  id: number
  name: string
  description: string
  status: InvestmentPlanStatus
  isPaper: boolean
  seatCost: number
  totalSeats: number
  /** null: as many as there are. */
  maxSeatsPerBot: number | null
  seatMode: InvestmentSeatMode
  account: InvestmentAccount | null
  creatorId: number
  botConfig: InvestmentBotConfig
  /** One for each batch of seats. */
  bots: BotRecord[]
  createdAt: number
  deployedAt: number | null
  /** What was closed up to then has been shared out. */
  paidUntil: number | null
}

/** All seats that somebody holds in a plan. */
export interface SeatRecord {
  id: number
  planId: number
  userId: number
  seatCount: number
  amountPaid: number
  status: 'pending' | 'active' | 'refunded'
  createdAt: number
  activatedAt: number | null
}

/** Seats that are kept for somebody who is paying for them. */
export interface SeatOrder {
  reference: string
  planId: number
  userId: number
  seatCount: number
  heldUntil: number
}

export interface PayoutRecord {
  id: number
  planId: number
  userId: number
  seatCount: number
  /** The first and the last day whose trades are shared. */
  from: number
  to: number
  planPnl: number
  share: number
  commission: number
  withdrawnAt: number | null
}

export interface Investments {
  accounts: InvestmentAccount[]
  /** Newest last. */
  plans: PlanRecord[]
  seats: SeatRecord[]
  orders: SeatOrder[]
  payouts: PayoutRecord[]
}

export const newInvestments = (): Investments => ({ accounts: [], plans: [], seats: [], orders: [], payouts: [] })
