/** The funds of a user's broker account, in rupees. */
export interface BrokerFunds {
  available: number
  usedMargin: number
  /** The service sends the total: it need not be the sum of the figures above. */
  totalBalance: number
  minimumToTrade: number
}

/** A machine that places a user's orders. Its address has to be registered at the broker. */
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
  /** The broker's page on which the user renews the access. */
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
