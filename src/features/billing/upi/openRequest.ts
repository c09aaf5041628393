import { shallowRef, type ShallowRef } from 'vue'
import { keepWriting, keptWriting, onDraftsForgotten } from '@/shared/keptDrafts'
import { isRecord } from '@/shared/storedJson'
import type { UpiPaymentRequest } from '@/types/billing'

const KEY = 'UPI payment'

const isRequest = (value: unknown): value is UpiPaymentRequest =>
  isRecord(value) && typeof value.plan_id === 'number' && typeof value.upi_id === 'string'

const shown = shallowRef<UpiPaymentRequest | null>(null)
onDraftsForgotten(() => (shown.value = null))

/** The payment that was asked for last in this tab. Only its payer knows whether it was made. */
export const openRequest: Readonly<ShallowRef<UpiPaymentRequest | null>> = shown

/** Phones may load the page anew while its payer is in a UPI app. */
export function showRequest(): void {
  const { request } = keptWriting(KEY)
  shown.value = isRequest(request) ? request : null
}

export function keepRequest(request: UpiPaymentRequest): void {
  keepWriting(KEY, { request })
  showRequest()
}

/** It was claimed, or not paid. */
export function endRequest(planId: number): void {
  if (openRequest.value?.plan_id !== planId) return
  keepWriting(KEY, {})
  showRequest()
}
