import { pathCall } from '@/app/pathCall'
import { answerData } from '@/app/remoteCall'
import { isRecord } from '@/shared/answers/rows'
import { ownerHere } from '@/shared/forms/keptDrafts'
import { storedJson } from '@/shared/page/storedJson'
import type { PlanCatalogue, UpiPaymentRequest, UpiReturnDetails } from '@/types/billing'
import { endPayment } from '../payments/underWay'
import { claimIn } from '../plans/catalogue'
import { requestKey } from './requestedPayment'

/**
 * The service gives the details of a return link only once. They are kept for the tab, so that the link works there
 * again, but only for the same person: anybody else would claim the payment for their own account.
 */
const prefix = () => `orvix-upi-return-${ownerHere()}-`

const isDetails = (value: unknown): value is UpiReturnDetails => isRecord(value) && 'plan_id' in value

const kept = (key: string) => storedJson<UpiReturnDetails | null>(key, isDetails, null, 'sessionStorage')

function keep(key: string, details: UpiReturnDetails): UpiReturnDetails {
  try {
    sessionStorage.setItem(key, JSON.stringify(details))
  } catch {
    // Without room in the storage, the link works only once.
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

/** Tells whether the link has been followed in this tab before. */
export const isFollowed = (reference: string) => kept(prefix() + reference) !== null

/**
 * Finds the payment that a return link is about. A claim that was noted for it ends once the catalogue shows no claim
 * any more.
 */
export async function returnDetails(
  reference: string,
  catalogue: PlanCatalogue | null,
): Promise<UpiReturnDetails | null> {
  const key = prefix() + reference
  const known = kept(key)
  if (known) {
    const isDecided = catalogue && !claimIn(catalogue)
    return isDecided ? keep(key, { ...known, pending_claim_exists: false }) : known
  }
  const details = await fetchDetails(reference)
  return details && keep(key, details)
}

/**
 * Notes that a payment was claimed. From then on neither a return link for this plan nor the plans' screen asks for its
 * reference again.
 */
export function markClaimed(request: UpiPaymentRequest): void {
  endPayment({ by: 'upi', reference: requestKey(request) })
  for (const key of Object.keys(sessionStorage)) {
    const details = key.startsWith(prefix()) ? kept(key) : null
    if (details?.plan_id === request.plan_id) keep(key, { ...details, pending_claim_exists: true })
  }
}
