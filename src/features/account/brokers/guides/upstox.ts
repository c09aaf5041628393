import { ORDER_MANAGER, PAID_PLAN, type GuideText } from './guide'

export const upstox: GuideText = {
  auth: 'OAuth 2.0',
  summary:
    'Create one app in the Upstox developer portal, paste its key and secret here, then authorise it with your Upstox login.',
  staticIp: 'required',
  staticIpHint:
    'Put these into the Primary IP and Secondary IP fields of your Upstox app. Upstox lets you change them only once a week.',
  dailyLogin: true,
  needsRedirect: true,
  before: ['An active Upstox trading account', PAID_PLAN, ORDER_MANAGER],
  steps: [
    {
      title: 'Create the app',
      details: [
        'Open the Upstox Developer Portal, sign in and choose to create a new app.',
        'Give it any name of at most 20 characters.',
        'Without a Redirect URL from here yet, enter https://127.0.0.1 for now. You replace it in the next step.',
      ],
    },
    {
      title: 'Register the callback and IPs',
      details: [
        'Paste the Redirect URL exactly as it is shown here.',
        'Enter both static IPs, the primary and the secondary one.',
        'Leave the postback URL empty: it only serves order updates.',
      ],
    },
    {
      title: 'Copy the credentials',
      details: [
        'Copy the API Key, which Upstox also calls client id.',
        'Copy the API Secret at once: Upstox shows it a single time.',
        'If you like, create an Analytics Token. It only reads market data and is valid for one year.',
      ],
    },
    {
      title: 'Connect in Orvix Bot',
      details: [
        'Choose Upstox, paste the values and press Connect.',
        'Sign in to Upstox on the page that opens, and allow the access.',
      ],
    },
  ],
  fields: [
    { key: 'api_key', label: 'API Key', source: 'Upstox Developer Portal → your app → API Key' },
    { key: 'api_secret', label: 'API Secret', source: 'Upstox Developer Portal → your app → API Secret, shown once' },
    { label: 'Analytics Token', source: 'Upstox Developer Portal → your app → Analytics Token', optional: true },
  ],
  sessionNote:
    'An access token lasts 24 hours and can be refreshed. If live trading stops, authorise again from the account card.',
  issues: [
    {
      problem: 'Invalid redirect_uri',
      fix: 'The Redirect URL in your Upstox app differs from ours. Copy it again, without blanks around it.',
    },
    { problem: 'Token expired', fix: 'Press Authorize on the account card and sign in again.' },
    { problem: 'Order rejected for IP', fix: 'Check that both static IPs are entered in your Upstox app.' },
  ],
  links: [
    { label: 'Upstox Developer Portal', url: 'https://account.upstox.com/developer/apps' },
    { label: 'Upstox API Docs', url: 'https://upstox.com/developer/api-documentation' },
  ],
}
