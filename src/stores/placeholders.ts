import type { Bot } from '@/types/bot'
import type { Trade } from '@/types/trade'

const exampleFigures = {
  minProfitPercentage: 18,
  maxOrderExecute: 5,
  maxHedge: 8,
  safeModeSlotCount: 4,
  maxBudgetForBotAction: 15000,
  maxBudgetPerScript: 20000,
  hasPauseNewLotAdd: true,
  isLive: false,
  safeModeTargetProfit: 0,
  maxSlipPercentage: 0,
  riskLevel: null,
  tradeProfitAndLossRation: 100,
  totalInvest: 14943.75,
  tradeCount: 5,
  profitTradeCount: 5,
  lossTradeCount: 0,
  netProfitAndLoss: 2896.25,
  netProfitAndLossInPercentage: 19.38,
  profitScriptsCount: 5,
  lossScriptsCount: 0,
  openTradeCount: 0,
  openProfitTradeCount: 0,
  openLossTradeCount: 0,
  todayPeakBudget: 15000,
  pnlPercentageOnPeakBudget: 19.31,
} satisfies Partial<Bot>

/** The selected bot until a screen has opened one. */
export const noBot = (): Bot => ({
  id: 0,
  name: '',
  botTypeName: '',
  botTypeKey: '',
  status: false,
  allowedLot: 0,
  enableMarkets: '',
  ...exampleFigures,
})

/** The selected bot after a sign-out. */
export const exampleBot = (): Bot => ({
  id: 3,
  name: 'Nifty x1',
  botTypeName: 'Nifty 50',
  botTypeKey: 'nifty_50',
  status: true,
  allowedLot: 1,
  ...exampleFigures,
})

/** The selected trade after a sign-out. A trade whose id is not above 0 counts as none. */
export const noTrade = (): Trade => ({
  id: 0,
  botId: 0,
  botName: '',
  botTypeName: '',
  derivativeId: 0,
  derivativeName: '',
  derivativeIsExpired: false,
  openLtp: 0,
  closeLtp: 0,
  unit: 0,
  totalInvest: 0,
  totalPNL: 0,
  totalReturn: 0,
  hasProfit: false,
  isOrderClosed: false,
  openAt: '',
  closedAt: '',
  openAtDate: '',
  closedAtDate: '',
  openAtTime: '',
  closedAtTime: '',
  holdingInMinutes: 0,
  maxProfit: 0,
  minProfit: 0,
  maxProfitAt: '',
  minProfitAt: '',
  maxPrice: 0,
  minPrice: 0,
  maxPriceAt: '',
  minPriceAt: '',
})
