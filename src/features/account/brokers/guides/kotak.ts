import { ORDER_MANAGER, PAID_PLAN, type GuideText } from './guide'

export const kotak: GuideText = {
  auth: 'Neo Trade API — TOTP + MPIN',
  summary:
    'Kotak needs a Trade API access token, TOTP and your MPIN, and a session made from the same static IP that places the orders.',
  staticIp: 'required',
  staticIpHint:
    'Add the primary one as Primary Static IP on the Trade API dashboard. Orvix Bot signs in from this IP, so that login and orders match.',
  dailyLogin: true,
  needsRedirect: false,
  before: [
    'An active Kotak Securities account with Trade API access',
    'An authenticator app on your phone',
    'Your 6-digit MPIN and your 5-character UCC (client code)',
    PAID_PLAN,
    ORDER_MANAGER,
  ],
  steps: [
    {
      title: 'Create the Trade API application',
      details: [
        'Open Kotak Neo and go to Trade API → API Dashboard → Create Application.',
        'Copy its access token: this is the Consumer Key.',
      ],
    },
    {
      title: 'Register TOTP',
      details: [
        'Register TOTP on the same dashboard and confirm it with a 6-digit code.',
        'Keep the set-up key that is shown with the QR code.',
      ],
    },
    {
      title: 'Register the static IP',
      details: ['Add your static IP on the dashboard. Kotak takes up to two, and one change a week.'],
    },
    {
      title: 'Connect in Orvix Bot',
      details: ['Choose Kotak Securities, enter the values, the mobile number with +91, and press Connect.'],
    },
  ],
  fields: [
    {
      key: 'consumer_key',
      label: 'Consumer Key',
      source: 'Neo → Trade API → API Dashboard → the access token of your application',
    },
    { key: 'mobile', label: 'Registered mobile', source: 'The number that Kotak knows, written as +919876543210' },
    { key: 'ucc', label: 'UCC', source: 'Kotak Neo → Profile → client code, 5 characters' },
    { key: 'mpin', label: 'MPIN', source: 'The 6 digits with which you open Kotak Neo' },
    { key: 'totp_secret', label: 'TOTP Secret', source: 'The set-up key shown when you registered TOTP' },
  ],
  sessionNote:
    'A session lasts for the day and belongs to the IP. Orvix Bot signs in each trading day; a new IP needs a new session.',
  issues: [
    {
      problem: 'stCode 1037 — session IP does not match',
      fix: 'The session was made from another IP. Reconnect the account.',
    },
    { problem: 'stCode 100008 — unauthorized', fix: 'Add your static IP on the API dashboard, then reconnect.' },
    {
      problem: 'Invalid TOTP',
      fix: 'Set the clock of your phone to automatic and check the set-up key.',
    },
  ],
  links: [
    { label: 'Kotak Neo API Guide', url: 'https://www.kotaksecurities.com/trading-tools/kotak-neo/trading-apis/' },
    { label: 'Kotak Neo', url: 'https://neo.kotaksecurities.com' },
  ],
}
