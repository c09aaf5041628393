import { isRecord } from '@/shared/answers/rows'
import type { Method } from '@/types/remote/contract'
import type { Path } from '@/types/remote/paths'

/**
 * The calls that must not happen twice. They charge, order, pay, trade or set a price, reach many people, or create
 * something that would then exist twice.
 */
const ONCE_ONLY: ReadonlySet<string> = new Set<Method | Path>([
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
  'POST /admin/campaigns',
  // Saving a campaign may send it at once.
  'PUT /admin/campaigns/:id',
  'POST /admin/email/send',
  'POST /admin/email/send-bulk',
  'POST /admin/investment-accounts',
  'POST /admin/investment-plans',
  'POST /admin/investment-plans/:id/cancel',
  'POST /admin/investment-plans/:id/deploy',
  'POST /admin/investment-plans/:id/duplicate',
  'POST /admin/investment-plans/:id/payouts/initiate',
  'POST /admin/notifications/:id/republish',
  'POST /admin/notifications/public',
  'POST /admin/notifications/users',
  'POST /admin/order-manager-playground/execute',
  'POST /admin/trade-manager-playground/close-trade',
  'POST /admin/trade-manager-playground/open-trade',
  'POST /admin/upstox-playground/execute',
  'POST /investment-plans/:id/purchase',
  'POST /my-investments/payouts/:id/withdraw',
])

/** Tells whether a call creates a bot. An existing bot is saved with its id. */
const makesBot = (call: string, body: unknown) =>
  call === 'saveBot' && !(isRecord(body) && isRecord(body.data) && body.data.id)

export const isOnceOnly = (call: string, body?: unknown): boolean => ONCE_ONLY.has(call) || makesBot(call, body)
