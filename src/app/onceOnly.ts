import { isRecord } from '@/shared/storedJson'

/**
 * What must not happen twice. It charges, orders, pays, trades or sets a price; it reaches many people; or it makes
 * something that would be there a second time. As a method of a remote call:
 */
const METHODS = new Set([
  'addUserMainWalletBalance',
  'adminDiscountCodeCreate',
  'botQuickAction',
  'bulkCloseTrades',
  'cancelPaidPlanSubscription',
  'closeAllOpenTrades',
  'closeSingleTrade',
  'closeTrade',
  'cloudDeploy',
  'createBot',
  'createPlan',
  'duplicateBot',
  'openTrade',
  'processTagadapayPlanPayment',
  'quickAssignPlan',
  'startPlanCheckout',
  'submitUpiPaymentClaim',
  'updatePlan',
  'updateUserPlan',
])
/** As what is posted to an address. */
const POSTED = new RegExp(
  `/(${[
    'purchase|withdraw|payouts/initiate|open-trade|close-trade|execute',
    'admin/investment-plans(/\\d+/(deploy|cancel|duplicate))?|admin/investment-accounts',
    'admin/email/send(-bulk)?|admin/notifications/(public|users|\\d+/republish)',
    'admin/campaigns',
  ].join('|')})$`,
)
/** A campaign that is saved may go out at once. */
const PUT = /\/admin\/campaigns\/[^/]+$/

function isInCall(body: unknown): boolean {
  const call: unknown = typeof body === 'string' && body.startsWith('{') ? JSON.parse(body) : body
  if (!isRecord(call)) return false
  // One that is there already has a number.
  const isNewBot = call.method === 'saveBot' && isRecord(call.data) && !call.data.id
  return isNewBot || METHODS.has(String(call.method))
}

export function isOnceOnly({ method = 'get', url = '', data }: { method?: string; url?: string; data?: unknown }) {
  const way = method.toLowerCase()
  return (way === 'post' && (POSTED.test(url) || isInCall(data))) || (way === 'put' && PUT.test(url))
}
