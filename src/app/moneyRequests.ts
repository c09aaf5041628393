/** What charges, orders, pays, trades or sets a price: as a method of a remote call, or as the end of an address. */
const METHODS = new Set([
  'addUserMainWalletBalance',
  'botQuickAction',
  'bulkCloseTrades',
  'closeAllOpenTrades',
  'closeSingleTrade',
  'closeTrade',
  'cloudDeploy',
  'createPlan',
  'openTrade',
  'processTagadapayPlanPayment',
  'quickAssignPlan',
  'startPlanCheckout',
  'submitUpiPaymentClaim',
  'updatePlan',
  'updateUserPlan',
])
const ADDRESSES =
  /\/(purchase|withdraw|payouts\/initiate|investment-plans\/\d+\/(deploy|cancel)|open-trade|close-trade|execute)$/

const methodIn = (body: unknown): unknown => {
  const call: unknown = typeof body === 'string' && body.startsWith('{') ? JSON.parse(body) : body
  return typeof call === 'object' && call !== null && 'method' in call ? call.method : undefined
}

export const movesMoney = (address = '', body?: unknown): boolean =>
  ADDRESSES.test(address) || METHODS.has(String(methodIn(body)))
