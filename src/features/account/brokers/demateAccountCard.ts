import { brokerMark } from '@/shared/catalogues/brokers'
import type { DematAccount } from '@/types/demateAccount'

const KEY_LABELS: Partial<Record<string, string>> = { kotak: 'Consumer Key', alice_blue: 'App Code' }

/** Reads the texts and the state that an account's card shows. */
export function cardOf(account: DematAccount) {
  const broker = account.demate_provider_key || account.broker || 'upstox'
  const keyLabel = KEY_LABELS[broker] ?? 'API Key'
  const provider = account.demate_provider_name || 'Upstox'
  return {
    name: account.name || provider,
    provider,
    logo: account.demate_provider_logo || (broker === 'unknown' ? null : brokerMark(broker)),
    keyLabel,
    /** Kotak's consumer key is an access token: it is never shown whole, and can't be copied. */
    isKeySecret: broker === 'kotak',
    isConnected: Boolean(account.accessToken && account.demate_provider_id),
  }
}

/**
 * Masks the middle of a credential. Up to eight characters are shown as they are, or masked entirely if they are
 * secret.
 */
export function masked(value: string | number | null | undefined, { secret = false } = {}): string {
  const text = String(value ?? '')
  if (text.length <= 8) return secret ? '*'.repeat(text.length) : text
  return `${text.slice(0, 4)}${'*'.repeat(Math.min(20, text.length - 8))}${text.slice(-4)}`
}
