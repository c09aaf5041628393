import { ORDER_MANAGER, PAID_PLAN, type GuideText } from './guide'

export const aliceBlue: GuideText = {
  auth: 'ANT API — App Code + API Secret',
  summary:
    'Create an API app at Alice Blue, register its callback and static IP, then authorise it with your Alice Blue login.',
  staticIp: 'required',
  staticIpHint: 'Add the primary one as Primary IP of your app in the ANT developer portal. Each app has its own list.',
  dailyLogin: true,
  needsRedirect: true,
  before: ['An Alice Blue account with API access', 'An app in the ANT developer portal', PAID_PLAN, ORDER_MANAGER],
  steps: [
    {
      title: 'Create the ANT app',
      details: ['Open the ANT developer portal and create an app.', 'Fill in every field that is marked as mandatory.'],
    },
    {
      title: 'Register the callback and IP',
      details: [
        'Paste the Redirect URL exactly as it is shown here, and add your static IP.',
        'Alice Blue reviews a new app before it works.',
      ],
    },
    { title: 'Copy the credentials', details: ['Copy the App Code and the API Secret of the approved app.'] },
    {
      title: 'Connect in Orvix Bot',
      details: [
        'Choose Alice Blue, paste both values and press Connect.',
        'Sign in with your client id on the Alice Blue page that opens.',
      ],
    },
  ],
  fields: [
    { key: 'app_code', label: 'App Code', source: 'ANT developer portal → My Apps → App Code' },
    { key: 'api_secret', label: 'API Secret', source: 'ANT developer portal → My Apps → API Secret' },
  ],
  sessionNote: 'A session lasts 24 hours and can’t be refreshed: sign in again each trading day.',
  issues: [
    { problem: 'Invalid auth code', fix: 'Each code works once. Begin again from the account card.' },
    {
      problem: 'Read-only user / orders blocked',
      fix: 'Your static IP is not on the app’s list, or the app has not been approved yet.',
    },
    {
      problem: 'Login page rejects the app',
      fix: 'The App Code has to belong to the client id with which you sign in.',
    },
  ],
  links: [
    { label: 'Alice Blue ANT Portal', url: 'https://ant.aliceblueonline.com' },
    { label: 'ANT API Docs', url: 'https://v2api.aliceblueonline.com' },
  ],
}
