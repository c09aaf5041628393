import { ORDER_MANAGER, PAID_PLAN, type GuideText } from './guide'

export const angelOne: GuideText = {
  auth: 'SmartAPI — PIN + TOTP',
  summary: 'Orvix Bot signs in to SmartAPI with your trading PIN and a TOTP secret, so you need no browser login.',
  staticIp: 'required',
  staticIpHint:
    'Enter the primary one as Primary Static IP when you create the SmartAPI app. It can be changed once a week.',
  dailyLogin: true,
  needsRedirect: false,
  before: [
    'An active Angel One account',
    'A free SmartAPI login and an authenticator app on your phone',
    'Your 4-digit trading PIN and your Client Code',
    PAID_PLAN,
    ORDER_MANAGER,
  ],
  steps: [
    {
      title: 'Create the SmartAPI app',
      details: [
        'Open the SmartAPI Portal and create an app for Trading APIs.',
        'Enter your primary static IP, then copy the API Key.',
      ],
    },
    {
      title: 'Enable TOTP',
      details: [
        'Choose Enable TOTP in the SmartAPI Portal and scan the QR code with your authenticator app.',
        'Copy the secret below the QR code at once: it is not shown again.',
      ],
    },
    {
      title: 'Connect in Orvix Bot',
      details: ['Choose Angel One, enter the four values and press Connect.'],
    },
  ],
  fields: [
    { key: 'api_key', label: 'API Key', source: 'SmartAPI Portal → My Apps → API Key' },
    { key: 'client_code', label: 'Client Code', source: 'Angel One app → Profile, for example D12345' },
    { key: 'password', label: 'Trading PIN', source: 'The 4 digits with which you open the Angel One app' },
    { key: 'totp_secret', label: 'TOTP Secret', source: 'SmartAPI Portal → Enable TOTP → the text below the QR code' },
  ],
  sessionNote:
    'Sessions end at midnight IST, and Orvix Bot signs in again with the stored TOTP secret. Update it here if you ever set up TOTP anew.',
  issues: [
    {
      problem: 'Invalid TOTP',
      fix: 'Check the TOTP Secret, and set the clock of your phone to automatic.',
    },
    { problem: 'AG8001 / AG8002', fix: 'The session is no longer valid. Press Authorize on the account card.' },
    { problem: 'Orders rejected for IP', fix: 'Register your static IP as Primary Static IP of the SmartAPI app.' },
  ],
  links: [
    { label: 'SmartAPI Portal', url: 'https://smartapi.angelone.in' },
    { label: 'SmartAPI Docs', url: 'https://smartapi.angelone.in/docs' },
  ],
}
