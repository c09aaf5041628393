import { brokerMark } from '@/shared/catalogues/brokers'
import type { DematAccount } from '@/types/demateAccount'

const KEY_LABELS: Partial<Record<string, string>> = { kotak: 'Consumer Key', alice_blue: 'App Code' }

/** What a card shows of an account. */
export function cardOf(account: DematAccount) {
  const broker = account.demate_provider_key || account.broker || 'upstox'
  const keyLabel = KEY_LABELS[broker] ?? 'API Key'
  const provider = account.demate_provider_name || 'Upstox'
  return {
    name: account.name || provider,
    provider,
    logo: account.demate_provider_logo || (broker === 'unknown' ? null : brokerMark(broker)),
    keyLabel,
    /** The consumer key is an access token: it leaves the service for nobody. */
    isKeySecret: broker === 'kotak',
    isConnected: Boolean(account.accessToken && account.demate_provider_id),
  }
}

/** A credential with its middle left out. A short one shows all of itself, unless it is secret. */
export function masked(value: string | number | null | undefined, { secret = false } = {}): string {
  const text = String(value ?? '')
  if (text.length <= 8) return secret ? '*'.repeat(text.length) : text
  return `${text.slice(0, 4)}${'*'.repeat(Math.min(20, text.length - 8))}${text.slice(-4)}`
}
