import { ORDER_MANAGER, PAID_PLAN, type GuideText } from './guide'

export const dhan: GuideText = {
  auth: 'DhanHQ API — token or PIN + TOTP',
  summary:
    'Orvix Bot creates the session from your Client ID, PIN and TOTP secret, so you have no token to paste by hand.',
  staticIp: 'required',
  staticIpHint: 'Add the primary one on Dhan Web under API IP set-up. An IP can’t be changed for 7 days.',
  dailyLogin: true,
  needsRedirect: false,
  before: [
    'An active Dhan account',
    'Access to the API section of Dhan Web',
    'TOTP set up there with an authenticator app',
    PAID_PLAN,
    ORDER_MANAGER,
  ],
  steps: [
    {
      title: 'Open the API section',
      details: ['Sign in to Dhan Web and open My Profile → DhanHQ Trading APIs.', 'Copy your Client ID.'],
    },
    {
      title: 'Set up TOTP',
      details: ['Choose Set up TOTP and add it to your authenticator app.', 'Keep the secret that is shown with it.'],
    },
    {
      title: 'Register the static IP',
      details: [
        'Add your primary static IP under API IP set-up.',
        'If you had an access token before, create a new one: the old one does not know the IP.',
      ],
    },
    { title: 'Connect in Orvix Bot', details: ['Choose Dhan, enter the values and press Connect.'] },
  ],
  fields: [
    { key: 'client_id', label: 'Client ID', source: 'Dhan Web → My Profile → Client ID' },
    { key: 'pin', label: 'Dhan PIN', source: 'The 6 digits with which you open the Dhan app' },
    { key: 'totp_secret', label: 'TOTP Secret', source: 'Dhan Web → DhanHQ Trading APIs → Set up TOTP' },
    {
      key: 'access_token',
      label: 'Access Token',
      source: 'Only if you already have one: Dhan Web → DhanHQ Trading APIs',
      optional: true,
    },
  ],
  sessionNote:
    'Tokens last 24 hours and Orvix Bot renews them each trading day. Dhan creates at most one every 2 minutes.',
  issues: [
    { problem: 'DH-905 Invalid IP', fix: 'Check the IP on Dhan Web, then create a new token.' },
    { problem: 'DH-901 Invalid token', fix: 'Create a new token, or reconnect with your PIN and TOTP secret.' },
    { problem: 'Token generation blocked', fix: 'Wait two minutes, then try once more.' },
  ],
  links: [
    { label: 'Dhan Web', url: 'https://web.dhan.co' },
    { label: 'DhanHQ Auth Docs', url: 'https://dhanhq.co/docs/v2/authentication/' },
  ],
}
