import type { PaymentProviderKey } from '@/types/billing'

interface Provider {
  label: string
  description: string
  icon: string
  shortLabel: string
  /** Whether the payer is charged in dollars: plans have their prices in rupees. */
  chargesDollars?: boolean
}

const PROVIDERS: Record<PaymentProviderKey, Provider> = {
  tagadapay: {
    label: 'Card / UPI — ₹ INR',
    description: 'Pay in Indian Rupees with Visa, Mastercard, RuPay or UPI. Activates instantly.',
    icon: 'credit_card',
    shortLabel: 'Card ₹',
  },
  upi: {
    label: 'UPI — GPay, PhonePe, Paytm…',
    description:
      'Pay in ₹ via Google Pay, PhonePe, Paytm, BHIM, CRED, Amazon Pay or any UPI app. Verified within 15–30 minutes.',
    icon: 'qr_code_2',
    shortLabel: 'UPI',
  },
  zelvo: {
    label: 'UPI — instant verification',
    description:
      'Pay in ₹ from any UPI app on a hosted Zelvo page. Verified automatically in seconds — no reference to submit.',
    icon: 'bolt',
    shortLabel: 'UPI instant',
  },
  creem: {
    label: 'Card — $ USD',
    description: 'International card checkout in USD on a secure hosted page.',
    icon: 'public',
    shortLabel: 'Card $',
    chargesDollars: true,
  },
}

const isKnown = (key: string): key is PaymentProviderKey => Object.hasOwn(PROVIDERS, key)

/** How payers see a provider. One that the client doesn't know goes by its key. */
export const providerOf = (key: string): Provider =>
  isKnown(key)
    ? PROVIDERS[key]
    : { label: key, description: 'Secure online payment.', icon: 'payments', shortLabel: key }
