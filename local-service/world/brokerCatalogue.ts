import type { BrokerProvider } from '@/types/broker'

/** The form of a credential that the broker accepts, and the broker's text for any other. */
export interface Expected {
  /** The field in which the value travels: one of its own, or an entry of the session's data. */
  slot: 'key' | 'secret' | 'provider_uid' | 'pin' | 'mpin' | 'mobile' | 'ucc' | 'totp_secret'
  pattern: RegExp
  problem: string
}

type CatalogueEntry = Omit<BrokerProvider, 'id' | 'selected'> & { name: string }

const key = (name: string): Expected => ({
  slot: 'key',
  pattern: /^[\w-]{8,}$/,
  problem: `This ${name} is not known. Copy it again from your app.`,
})
const apiSecret: Expected = {
  slot: 'secret',
  pattern: /^[\w-]{8,}$/,
  problem: 'The API Secret does not belong to this app.',
}
const totpSecret: Expected = {
  slot: 'totp_secret',
  pattern: /^([A-Z2-7] ?){16,}$/i,
  problem: 'Invalid TOTP. Enter the secret that you saved when you set up the authenticator, not a 6-digit code.',
}

/** The credentials that each broker expects, by its slug. */
export const EXPECTED: Partial<Record<string, readonly Expected[]>> = {
  upstox: [key('API Key'), apiSecret],
  zerodha: [key('API Key'), apiSecret],
  angel_one: [
    key('API Key'),
    { slot: 'provider_uid', pattern: /^\w{4,}$/, problem: 'This Client Code is not known.' },
    { slot: 'secret', pattern: /^\d{4}$/, problem: 'Wrong trading PIN: it has 4 digits.' },
    totpSecret,
  ],
  dhan: [
    { slot: 'provider_uid', pattern: /^\d{6,}$/, problem: 'This Client ID is not known: it has digits alone.' },
    { slot: 'pin', pattern: /^\d{6}$/, problem: 'Wrong PIN: it has 6 digits.' },
    totpSecret,
  ],
  kotak: [
    key('Consumer Key'),
    { slot: 'mobile', pattern: /^\+91\d{10}$/, problem: 'The mobile number has to begin with +91, without blanks.' },
    { slot: 'ucc', pattern: /^\w{5}$/, problem: 'This UCC is not known: it has 5 characters.' },
    { slot: 'mpin', pattern: /^\d{6}$/, problem: 'Wrong MPIN: it has 6 digits.' },
    totpSecret,
  ],
  alice_blue: [key('App Code'), apiSecret],
}

const COMMON = {
  broker_type: 'discount',
  api_pricing: 'free',
  api_rate_limit: '10 orders a second',
  api_websocket: true,
  api_historical_data: true,
  api_market_data: true,
}
const OAUTH = { auth_flow: 'oauth2_code', is_integrated: true, api_auth_type: 'OAuth 2.0' }
const HEADLESS = { auth_flow: 'totp', is_integrated: true, api_auth_type: 'PIN and TOTP' }
const PLANNED = { auth_flow: null, is_integrated: false, api_auth_type: 'OAuth 2.0', logo_url: null }

const CATALOGUE: readonly CatalogueEntry[] = [
  {
    ...COMMON,
    ...OAUTH,
    slug: 'upstox',
    name: 'Upstox',
    logo_url: '/img/brokers/upstox.svg',
    credential_fields: ['api_key', 'api_secret'],
    founded: 2009,
    headquarters: 'Mumbai',
    description: 'Orders, positions and live prices through one API.',
    website: 'https://upstox.com',
    api_docs_url: 'https://upstox.com/developer/api-documentation',
  },
  {
    ...COMMON,
    ...OAUTH,
    slug: 'zerodha',
    name: 'Zerodha',
    logo_url: '/img/brokers/zerodha.svg',
    credential_fields: ['api_key', 'api_secret'],
    founded: 2010,
    headquarters: 'Bengaluru',
    description: 'Connects through an app of your own, with a fresh sign-in each trading day.',
    api_pricing: 'Monthly subscription',
    website: 'https://zerodha.com',
    api_docs_url: 'https://kite.trade/docs/connect/v3/',
  },
  {
    ...COMMON,
    ...HEADLESS,
    slug: 'angel_one',
    name: 'Angel One',
    logo_url: '/img/brokers/angel_one.svg',
    credential_fields: ['api_key', 'client_code', 'password', 'totp_secret'],
    founded: 1996,
    headquarters: 'Mumbai',
    description: 'Signs in by itself each trading day, without a browser.',
    website: 'https://www.angelone.in',
    api_docs_url: 'https://smartapi.angelone.in/docs',
  },
  {
    ...COMMON,
    ...HEADLESS,
    slug: 'dhan',
    name: 'Dhan',
    logo_url: '/img/brokers/dhan.svg',
    credential_fields: ['client_id', 'pin', 'totp_secret', 'access_token'],
    founded: 2021,
    headquarters: 'Mumbai',
    description: 'Made for traders; sessions are renewed each trading day.',
    website: 'https://dhan.co',
    api_docs_url: 'https://dhanhq.co/docs/v2/authentication/',
  },
  {
    ...COMMON,
    ...HEADLESS,
    slug: 'kotak',
    name: 'Kotak Securities',
    logo_url: '/img/brokers/kotak.svg',
    credential_fields: ['consumer_key', 'mobile', 'ucc', 'mpin', 'totp_secret'],
    broker_type: 'full_service',
    founded: 1994,
    headquarters: 'Mumbai',
    description: 'Sessions are bound to the address that your orders come from.',
    website: 'https://www.kotaksecurities.com',
  },
  {
    ...COMMON,
    ...OAUTH,
    slug: 'alice_blue',
    name: 'Alice Blue',
    logo_url: '/img/brokers/alice_blue.svg',
    credential_fields: ['app_code', 'api_secret'],
    founded: 2006,
    headquarters: 'Bengaluru',
    description: 'Reviews each new app before it may trade.',
    website: 'https://aliceblueonline.com',
  },
  {
    ...COMMON,
    ...PLANNED,
    slug: '5paisa',
    name: '5paisa',
    founded: 2016,
    headquarters: 'Thane',
    description: 'Flat fees for every order.',
    website: 'https://www.5paisa.com',
  },
  {
    ...COMMON,
    ...PLANNED,
    slug: 'fyers',
    name: 'Fyers',
    founded: 2015,
    headquarters: 'Bengaluru',
    description: 'Known for its charts.',
    website: 'https://fyers.in',
  },
  {
    ...COMMON,
    ...PLANNED,
    slug: 'iifl',
    name: 'IIFL Securities',
    broker_type: 'full_service',
    founded: 1995,
    headquarters: 'Mumbai',
    description: 'Research and advice beside trading.',
    api_historical_data: false,
    website: 'https://www.indiainfoline.com',
  },
  {
    ...COMMON,
    ...PLANNED,
    slug: 'motilal_oswal',
    name: 'Motilal Oswal',
    broker_type: 'full_service',
    founded: 1987,
    headquarters: 'Mumbai',
    description: 'Research and advice beside trading.',
    api_pricing: 'On request',
    api_historical_data: false,
    website: 'https://www.motilaloswal.com',
  },
]

export type Broker = CatalogueEntry & { id: number }

export const BROKER_CATALOGUE: readonly Broker[] = CATALOGUE.map((broker, place) => ({ ...broker, id: place + 1 }))

export const brokerNamed = (slug?: string | null) => BROKER_CATALOGUE.find((broker) => broker.slug === slug)
