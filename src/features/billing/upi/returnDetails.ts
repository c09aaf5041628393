import { pathCall } from '@/app/pathCall'
import { answerData } from '@/app/remoteCall'
import { isRecord } from '@/shared/answers/rows'
import { storedJson } from '@/shared/page/storedJson'
import type { PlanCatalogue, UpiPaymentRequest, UpiReturnDetails } from '@/types/billing'
import { endPayment } from '../payments/underWay'
import { claimIn } from '../plans/catalogue'
import { requestKey } from './requestedPayment'

/** The service tells a return link's details once. They are kept for the tab, so that the link works there again. */
const PREFIX = 'orvix-upi-return-'

const isDetails = (value: unknown): value is UpiReturnDetails => isRecord(value) && 'plan_id' in value

const kept = (key: string) => storedJson<UpiReturnDetails | null>(key, isDetails, null, 'sessionStorage')

function keep(key: string, details: UpiReturnDetails): UpiReturnDetails {
  try {
    sessionStorage.setItem(key, JSON.stringify(details))
  } catch {
    // The link then works once.
  }
  return details
}

async function fetchDetails(reference: string): Promise<UpiReturnDetails | null> {
  const answer = await pathCall('GET /upi/return/:reference', { at: { reference }, withCredentials: false })
  const details = answerData<unknown>(answer)
  if (!details) return null
  if (!isDetails(details)) throw new Error('The answer holds no payment')
  return details
}

/** Whether this tab has been told of the link's payment. */
export const isFollowed = (reference: string) => kept(PREFIX + reference) !== null

/** The payment that a return link is about. A claim that was sent from this tab ends once the catalogue knows of none. */
export async function returnDetails(
  reference: string,
  catalogue: PlanCatalogue | null,
): Promise<UpiReturnDetails | null> {
  const key = PREFIX + reference
  const known = kept(key)
  if (known) {
    const isDecided = catalogue && !claimIn(catalogue)
    return isDecided ? keep(key, { ...known, pending_claim_exists: false }) : known
  }
  const details = await fetchDetails(reference)
  return details && keep(key, details)
}

/** Neither links to a payment for this plan nor the plans' screen invite a second claim. */
export function markClaimed(request: UpiPaymentRequest): void {
  endPayment({ by: 'upi', reference: requestKey(request) })
  for (const key of Object.keys(sessionStorage)) {
    const details = key.startsWith(PREFIX) ? kept(key) : null
    if (details?.plan_id === request.plan_id) keep(key, { ...details, pending_claim_exists: true })
  }
}
