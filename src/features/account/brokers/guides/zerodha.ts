import { ORDER_MANAGER, PAID_PLAN, type GuideText } from './guide'

export const zerodha: GuideText = {
  auth: 'Kite Connect (OAuth)',
  summary: 'Connect through a Kite Connect app of your own. Zerodha asks for one fresh login every trading day.',
  staticIp: 'required',
  staticIpHint:
    'Add these to the IP whitelist of your Kite Connect app. Zerodha takes at most two, and one change a week.',
  dailyLogin: true,
  needsRedirect: true,
  before: ['An active Zerodha account', 'An active Kite Connect subscription', PAID_PLAN, ORDER_MANAGER],
  steps: [
    {
      title: 'Create the Kite Connect app',
      details: ['Open the Kite Connect Console and create an app.', 'Copy its API Key and API Secret.'],
    },
    {
      title: 'Register the callback and IPs',
      details: [
        'Paste the Redirect URL exactly as it is shown here.',
        'Add the static IPs to the whitelist of the app.',
      ],
    },
    {
      title: 'Connect in Orvix Bot',
      details: [
        'Choose Zerodha, paste both values and press Connect.',
        'Sign in on the Zerodha page that opens, and allow the access.',
      ],
    },
  ],
  fields: [
    { key: 'api_key', label: 'API Key', source: 'Kite Connect Console → your app → API Key' },
    { key: 'api_secret', label: 'API Secret', source: 'Kite Connect Console → your app → Show API Secret' },
  ],
  sessionNote:
    'The access token expires at 06:00 IST the next day, and Zerodha renews none by itself: sign in each trading day.',
  issues: [
    { problem: 'TokenException', fix: 'The session of the day has ended. Authorise again from the account card.' },
    { problem: 'IP not allowed', fix: 'Add your static IPs to the whitelist of the app.' },
    { problem: 'Invalid api_key or api_secret', fix: 'Copy both again from the Kite Connect Console and reconnect.' },
  ],
  links: [
    { label: 'Kite Connect Console', url: 'https://developers.kite.trade/apps' },
    { label: 'Kite Connect Docs', url: 'https://kite.trade/docs/connect/v3/' },
  ],
}
