/** The funds of a user's broker account, in rupees. */
export interface BrokerFunds {
  available: number
  usedMargin: number
  /** Told by the service, not added up here. */
  totalBalance: number
  minimumToTrade: number
}

/** A machine that places a user's orders. The broker has to know its address. */
export interface AllottedOrderManager {
  id: number | string
  name?: string
  staticIp: string
  port: number
  /** In milliseconds. */
  healthLatency?: number | null
  isOnline: boolean
}

export interface TokenCheck {
  isTokenValid: boolean
  hasDemateAccount: boolean
  /** Where the broker renews the access. */
  validateUrl: string
}

export interface StaticIpCheck {
  orderManagerCount: number
  orderManagers?: AllottedOrderManager[] | null
}

export interface FundsCheck {
  fundsError?: string | null
  funds?: BrokerFunds | null
  hasEnoughFunds?: boolean
}
