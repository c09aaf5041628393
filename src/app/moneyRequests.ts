/** What charges, orders, pays or trades: as a method of a remote call, or as the end of an address. */
const METHODS = new Set([
  'addUserMainWalletBalance',
  'botQuickAction',
  'bulkCloseTrades',
  'closeAllOpenTrades',
  'closeSingleTrade',
  'closeTrade',
  'cloudDeploy',
  'openTrade',
  'processTagadapayPlanPayment',
  'quickAssignPlan',
  'startPlanCheckout',
  'submitUpiPaymentClaim',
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
