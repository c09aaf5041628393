import type { ProviderConfig, ProviderSecret } from '@/types/provider'

export interface ProviderRecord {
  /** The beginning of the names of the provider's settings. */
  prefix: string
  settings: ProviderConfig
  /** Secrets are never sent: answers only hold masks of them. */
  secrets: Record<ProviderSecret, string>
}

/** The payment providers and their settings. The secrets are made up and open nothing. */
export const usualProviders = () => ({
  creem: {
    prefix: 'CREEM',
    settings: {
      CREEM_TEST_MODE: true,
      CREEM_CURRENCY: 'USD',
      CREEM_DEFAULT_SUCCESS_URL: 'https://orvixbot.example/account/plan-upgrade',
    },
    secrets: { api_key: 'made-up-creem-key-41c7', webhook_secret: 'made-up-creem-webhook-9b02' },
  } as ProviderRecord,
  tagadapay: {
    prefix: 'TAGADAPAY',
    settings: {
      TAGADAPAY_TEST_MODE: true,
      TAGADAPAY_CURRENCY: 'INR',
      TAGADAPAY_BASE_URL: 'https://cards.orvixbot.example',
      TAGADAPAY_STORE_ID: 'store_orvixbot',
    },
    secrets: { api_key: 'made-up-card-key-77d3', webhook_secret: '' },
  } as ProviderRecord,
  zelvo: {
    prefix: 'ZELVO',
    settings: {
      ZELVO_BASE_URL: 'https://zelvo.orvixbot.example',
      ZELVO_CURRENCY: 'INR',
      ZELVO_TTL_SECONDS: 900,
      ZELVO_RECEIVE_IDENTITY_ID: 'identity-12',
      ZELVO_RECEIVE_VPA: '',
    },
    secrets: { api_key: 'zlv_test_made-up-5e10', webhook_secret: 'made-up-zelvo-webhook-c3a8' },
  } as ProviderRecord,
  upi: { enabled: true, upi_id: 'orvixbot@example', payee_name: 'Orvix Bot', note: 'Plan payment' },
})

const masked = (secret: string) => (secret ? `••••••••${secret.trim().slice(-4)}` : '')

/** The part of a provider's settings that staff may see. */
export const toProviderConfig = ({ prefix, settings, secrets }: ProviderRecord): ProviderConfig => ({
  ...settings,
  [`${prefix}_API_KEY_masked`]: masked(secrets.api_key),
  [`${prefix}_WEBHOOK_SECRET_masked`]: masked(secrets.webhook_secret),
})

/** The mode that the merchant key is for. Without a key there is none. */
export function zelvoMode({ secrets }: ProviderRecord): string {
  if (!secrets.api_key) return ''
  return secrets.api_key.trim().startsWith('zlv_test_') ? 'sandbox' : 'live'
}
