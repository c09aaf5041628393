import { isUnset } from '@/shared/forms/fields'
import type { BrokerCredentials, BrokerProvider } from '@/types/broker'
import type { DematAccount } from '@/types/demateAccount'

interface CredentialField {
  label: string
  /**
   * Where the value goes in the request. A value for the session goes into `session_meta`, under the field's own key.
   */
  target: 'key' | 'secret' | 'provider_uid' | 'session'
  /** Hides what is typed. A stored secret is never shown. */
  secret?: boolean
  hint?: string
}

/** The fields that a broker may ask for. */
const FIELDS = {
  api_key: { label: 'API Key', target: 'key' },
  api_secret: { label: 'API Secret', target: 'secret', secret: true },
  app_code: {
    label: 'App Code',
    target: 'key',
    hint: 'From the Alice Blue ANT developer portal (My Apps → App Code)',
  },
  consumer_key: {
    label: 'Consumer Key (access token)',
    target: 'key',
    secret: true,
    hint: 'Neo → Trade API → API Dashboard → Create Application',
  },
  client_code: { label: 'Client Code', target: 'provider_uid' },
  client_id: { label: 'Client ID', target: 'provider_uid' },
  password: { label: 'Trading PIN', target: 'secret', secret: true },
  pin: { label: 'Dhan PIN', target: 'session', secret: true },
  mpin: { label: 'MPIN', target: 'session', secret: true },
  mobile: { label: 'Registered mobile (+91…)', target: 'session' },
  ucc: { label: 'UCC', target: 'session' },
  access_token: { label: 'Access Token', target: 'secret', secret: true },
  totp_secret: {
    label: 'TOTP Secret',
    target: 'session',
    secret: true,
    hint: 'Base32 secret from your authenticator setup',
  },
} satisfies Record<string, CredentialField>

export type CredentialKey = keyof typeof FIELDS
export type ShownField = CredentialField & { key: CredentialKey }

const REQUIRED: Partial<Record<string, readonly CredentialKey[]>> = {
  upstox: ['api_key', 'api_secret'],
  zerodha: ['api_key', 'api_secret'],
  angel_one: ['api_key', 'client_code', 'password', 'totp_secret'],
  dhan: ['client_id', 'pin', 'totp_secret'],
  kotak: ['consumer_key', 'mobile', 'ucc', 'mpin', 'totp_secret'],
  alice_blue: ['app_code', 'api_secret'],
}

const isKnown = (key: string): key is CredentialKey => Object.hasOwn(FIELDS, key)

export const fieldsOf = (broker?: BrokerProvider): ShownField[] =>
  (broker?.credential_fields ?? []).filter(isKnown).map((key) => ({ ...FIELDS[key], key }))

export const isRequired = (broker: string, key: CredentialKey) => REQUIRED[broker]?.includes(key) ?? false

/** The typed values, by field. */
export type Entered = Partial<Record<CredentialKey, string>>

/** The stored values that the form may show of an account: no secrets, and nothing that belongs to another broker. */
export function storedValues(broker: BrokerProvider, account?: DematAccount): Entered {
  if (!account || account.is_mock || account.demate_provider_key !== broker.slug) return {}
  const stored = { key: account.key, provider_uid: account.demate_provider_id }
  return Object.fromEntries(
    fieldsOf(broker).flatMap(({ key, target, secret }) => {
      const value = !secret && (target === 'key' || target === 'provider_uid') ? stored[target] : undefined
      return isUnset(value) ? [] : [[key, String(value)]]
    }),
  )
}

interface Details {
  /** The values that the fields were filled with. */
  shown: Entered
  /** The values that the service holds by now. */
  stored: Entered
  name: string
  analyticsToken: string
}

/**
 * Puts the credentials into the form of the request. A field that still holds the `shown` value is sent as it is `stored`
 * by now, so that a newer value from another device stays; so is one that was emptied, which leaves the account's value
 * in place. With a new secret all fields are sent as they are entered, since a secret belongs to the values beside it.
 */
export function credentialsOf(
  broker: BrokerProvider,
  entered: Entered,
  { shown, stored, name, analyticsToken }: Details,
): BrokerCredentials {
  const credentials: BrokerCredentials = {
    key: '',
    secret: '',
    provider_uid: '',
    name: name.trim() || broker.name || '',
    session_meta: {},
  }
  const fields = fieldsOf(broker)
  const hasSecret = fields.some(({ key, secret }) => secret && entered[key]?.trim())
  for (const { key, target } of fields) {
    const isEntered = hasSecret || entered[key] !== shown[key]
    const value = (isEntered && entered[key]?.trim()) || stored[key]
    if (!value) continue
    if (target === 'session') credentials.session_meta[key] = value
    else credentials[target] = value
  }
  if (broker.slug === 'upstox' && analyticsToken.trim()) credentials.analytics_token = analyticsToken.trim()
  return credentials
}
