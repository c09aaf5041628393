import type { InvestmentBotConfig, InvestmentPlanStatus, InvestmentSeatMode } from '@/types/investment'
import type { BotRecord } from '../bots'

/** An account that carries the trading of plans. Its bots belong to the owner of the broker account. */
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
  /** Null allows as many seats as the plan has. */
  maxSeatsPerBot: number | null
  seatMode: InvestmentSeatMode
  account: InvestmentAccount | null
  creatorId: number
  botConfig: InvestmentBotConfig
  /** A bot for each batch of seats. */
  bots: BotRecord[]
  createdAt: number
  deployedAt: number | null
  /** The results of trades closed up to this time have been paid out. */
  paidUntil: number | null
}

/** All seats of one holder in a plan. */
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

/** Seats that are kept for a buyer who has yet to pay. */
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
  /** The first and the last day whose results are shared. */
  from: number
  to: number
  planPnl: number
  share: number
  commission: number
  withdrawnAt: number | null
}

export interface Investments {
  accounts: InvestmentAccount[]
  /** The plans, newest last. */
  plans: PlanRecord[]
  seats: SeatRecord[]
  orders: SeatOrder[]
  payouts: PayoutRecord[]
}

export const newInvestments = (): Investments => ({ accounts: [], plans: [], seats: [], orders: [], payouts: [] })
