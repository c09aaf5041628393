import type { Route } from '@playwright/test'
import { deferred } from '../src/testing/deferred'
import { expect, hearsNotifications, personOf, test, type Account } from './fixtures'
import { visit } from './moves'

test('a session lasts over a reload, until the service ends it', async ({ page, openAs, service, problems }) => {
  await openAs('Trader', '/bots?page=2')
  await expect(page).toHaveURL(/\/bots/)
  await page.reload()
  await expect(page).toHaveURL(/\/bots/)

  const held = await page.evaluate(() => ({ ...localStorage }))
  service.sessions.revokeAll(11)
  for (const path of ['/trades?x=1', '/support']) {
    await page.goto('/logo.svg')
    await page.evaluate((held) => void Object.assign(localStorage, held), held)
    await page.goto(path)
    await expect(page).toHaveURL(`/login?redirect=${path}`)
    await expect(page.getByText('Your session has ended.')).toBeVisible()
  }
  problems.length = 0
})

test('a staff screen opens however late the service confirms the session', async ({ page, openAs }) => {
  const screen = page.waitForResponse(/QueueManagerPage.*\.js/)
  await page.route('**/v1/user', async (route) => {
    await screen
    await route.fallback()
  })
  await openAs('Administrator', '/admin/queue-manager')
  await expect(page.getByRole('heading', { name: 'Queue Manager' })).toBeVisible()
})

test('a visitor is sent to sign in without a message about an ended session', async ({ page, problems }) => {
  await page.goto('/reports')
  await expect(page).toHaveURL('/login?redirect=/reports')
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  await expect(page.getByText('Your session has ended.')).toHaveCount(0)
  problems.length = 0
})

test('a visitor reads what needs no account, and signs in for what does', async ({ page, settled, problems }) => {
  await page.goto('/faq')
  await expect(page.getByRole('heading', { name: 'Frequently Asked Questions' })).toBeVisible()
  await settled()
  await expect(page).toHaveURL('/faq')
  expect(problems).toEqual([])
  await visit(page, '/support')
  await expect(page).toHaveURL('/login?redirect=/support')
  problems.length = 0
})

test('a service that is out of reach signs nobody out, and the page says so', async ({
  page,
  openAs,
  service,
  problems,
}) => {
  service.behave({ fail: { '/v1/user': { status: 502 } } })
  await openAs('Trader', '/bots?page=2')
  const silence = page.getByRole('heading', { name: "The service can't be reached" })
  await expect(silence).toBeVisible()
  service.behave()
  await expect(page.getByRole('heading', { name: /^Bots\b/ })).toBeVisible()
  await expect(page).toHaveURL('/bots?page=2')
  await expect(silence).toHaveCount(0)
  problems.length = 0
})

test('whoever is kept waiting by a service out of reach can sign out', async ({ page, openAs, service, problems }) => {
  service.behave({ fail: { '/v1/user': { status: 500 } } })
  await openAs('Trader', '/bots')
  await page.getByRole('link', { name: 'Sign out' }).click()
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  problems.length = 0
})

test('a mistyped API address locks nobody out', async ({ page, openAs, problems }) => {
  const mistype = () => page.evaluate(() => localStorage.setItem('forced_api_url', 'http://127.0.0.1:9'))
  await openAs('Administrator', '/logo.svg')
  await mistype()
  await page.goto('/admin/users')
  await expect(page.getByText('http://127.0.0.1:9')).toBeVisible()
  await page.getByRole('button', { name: 'Clear override' }).click()
  await expect(page.getByRole('heading', { name: 'Users Management' })).toBeVisible()

  await page.goto('/logout')
  await mistype()
  await page.goto('/login')
  await page.getByRole('button', { name: 'Clear override' }).click()
  await expect(page.getByText('http://127.0.0.1:9')).toHaveCount(0)
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  problems.length = 0
})

test('signing out waits for no answer, and the service still ends that session', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots')
  await expect(page.getByRole('heading', { name: /^Bots\b/ })).toBeVisible()
  const token = await page.evaluate(() => localStorage.getItem('auth_token'))
  const views = page.waitForRequest('**/user-activities/batch')

  const signedOut = deferred<void>()
  await page.route(/\/(csrf-cookie|logout)$/, async (route) => {
    await signedOut.promise
    await route.fallback()
  })
  await page.getByRole('button', { name: 'Log out' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page).toHaveURL('/login')
  signedOut.resolve()
  expect((await views).headers().authorization).toBe(`Bearer ${token}`)
  await expect.poll(() => service.sessions.find(`Bearer ${token}`)).toBeNull()
})

test('who signs out and closes the tab at once leaves no session behind', async ({ page, openAs, service }) => {
  await openAs('Trader', '/bots')
  const token = await page.evaluate(() => localStorage.getItem('auth_token'))
  const beside = await page.context().newPage()
  await beside.goto('/bots')
  service.behave({ delay: { '/sanctum/csrf-cookie': 60_000 } })
  await beside.getByRole('button', { name: 'Log out' }).click()
  await beside.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(beside).toHaveURL('/login')
  await beside.close()
  await expect.poll(() => service.sessions.find(`Bearer ${token}`)).toBeNull()
})

for (const recorded of ['that person', 'the former one']) {
  test(`a tab follows the token of another person that is stored beside the record of ${recorded}`, async ({
    page,
    openAs,
    service,
  }) => {
    await openAs('Trader', '/bots')
    await expect(page.getByText('Meera Kulkarni')).toBeVisible()
    const other = service.world.person(13)
    if (!other) throw new Error('Nobody has the id 13')
    const { token } = service.sessions.start(other)
    const user = recorded === 'that person' && { ...other, password: undefined }
    let loads = 0
    page.on('request', (request) => (loads += Number(request.isNavigationRequest())))
    const beside = await page.context().newPage()
    await beside.goto('/logo.svg')
    await beside.evaluate(
      ([newToken, record]) => {
        // The token is written last, as the client does at a sign-in.
        if (record) localStorage.setItem('user_token', record)
        localStorage.setItem('auth_token', newToken)
      },
      [token, user && JSON.stringify(user)] as const,
    )
    await expect(page.getByText(other.name)).toBeVisible()
    await expect(page.getByText('Meera Kulkarni')).toHaveCount(0)
    expect(loads).toBe(1)
  })
}

test('a token of another tab that the service turns down ends the session here as well', async ({
  page,
  openAs,
  problems,
}) => {
  await openAs('Trader', '/bots')
  await expect(page.getByText('Meera Kulkarni')).toBeVisible()
  const beside = await page.context().newPage()
  await beside.goto('/logo.svg')
  await beside.evaluate(() => localStorage.setItem('auth_token', 'unknown'))
  await expect(page).toHaveURL('/login')
  await expect(page.getByText('You were signed out in another tab.')).toBeVisible()
  problems.length = 0
})

test('signing out in one tab empties the others, and signing in leads them back', async ({ page, openAs }) => {
  // The page has to join its channel before the session ends: later the service would refuse it.
  const joined = hearsNotifications(page, 11)
  await openAs('Trader', '/bots?page=2')
  await joined
  const name = page.getByText('Meera Kulkarni')
  await expect(name).toBeVisible()
  const beside = await page.context().newPage()
  await beside.goto('/logout')
  await expect(page.getByText('You were signed out in another tab.')).toBeVisible()
  await expect(page).toHaveURL('/login')
  await expect(name).toHaveCount(0)

  await beside.getByLabel('Email').fill('trader@orvixbot.example')
  await beside.getByLabel('Password', { exact: true }).fill('trader-demo')
  await beside.keyboard.press('Enter')
  await expect(beside).toHaveURL('/dashboard')
  await expect(page).toHaveURL('/bots?page=2')
  await expect(name).toBeVisible()

  await page.getByRole('button', { name: 'Log out' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  await expect(page.getByText('You were signed out in another tab.')).toHaveCount(0)
})

test('coming back from acting as a user signs no tab out, though the service refuses the user before', async ({
  page,
  openAs,
  service,
}) => {
  await openAs('Administrator', '/admin/users/11')
  await page.getByRole('button', { name: 'More Actions' }).click()
  await page.getByText('Impersonate User').click()
  await expect(page.getByText('Meera Kulkarni').first()).toBeVisible()
  const beside = await page.context().newPage()
  await beside.goto('/bots')
  await expect(beside.getByText('Meera Kulkarni')).toBeVisible()
  const tabs = [page, beside]
  const answerLate = async (route: Route) => {
    const response = await route.fetch()
    const refusals = tabs.map((tab) => tab.waitForResponse((answer) => answer.status() === 401))
    for (const tab of tabs) await visit(tab, '/trades')
    await Promise.all(refusals)
    await route.fulfill({ response })
  }
  await page.route('**/api/v1/admin', answerLate, { times: 1 })
  await page.getByRole('button', { name: 'Exit Impersonation' }).click()
  await page.getByRole('button', { name: 'Return to Admin' }).click()
  const { name } = personOf(service, 'Administrator')
  for (const tab of tabs) await expect(tab.getByText(name)).toBeVisible()
})

test('a link into the account of somebody else asks before it takes over', async ({ page, openAs, service }) => {
  const link = (account: Account) =>
    `/login?telegram_token=${service.sessions.issueCode('telegram', personOf(service, account))}`
  await openAs('Trader', '/bots')
  await expect(page.getByText('Meera Kulkarni')).toBeVisible()
  await page.goto(link('New user'))
  await expect(page.getByRole('dialog')).toContainText('new@orvixbot.example')
  await page.getByRole('button', { name: 'Stay signed in' }).click()
  await expect(page).toHaveURL('/dashboard')
  await expect(page.getByText('Meera Kulkarni')).toBeVisible()

  await page.goto(link('Trader'))
  await expect(page).toHaveURL('/dashboard')
  await page.goto(link('New user'))
  await page.getByRole('button', { name: 'Switch account' }).click()
  await expect(page.getByText('Nikhil Rao')).toBeVisible()
})

for (const [site, query] of [
  ['telegram', 'telegram_token'],
  ['google', 'google_exchange'],
] as const) {
  test(`a ${site} link that nobody here has asked for never begins a session without a notice or a question`, async ({
    page,
    openAs,
    service,
    problems,
  }) => {
    const link = () => `/login?${query}=${service.sessions.issueCode(site, personOf(service, 'New user'))}`
    const notice = page.getByRole('alert').filter({ hasText: 'This link has signed you in as new@orvixbot.example.' })
    await page.goto(link())
    await expect(page).toHaveURL('/dashboard')
    await notice.getByRole('button', { name: 'Sign out' }).click()
    await expect(page).toHaveURL('/login')
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
    await expect(notice).toHaveCount(0)

    await openAs('Trader', '/bots')
    await expect(page.getByText('Meera Kulkarni')).toBeVisible()
    // An open screen would notice the ended session by itself, at any moment.
    await page.goto('about:blank')
    service.sessions.revokeAll(11)
    await page.goto('/trades')
    await expect(page.getByText('Your session has ended.')).toBeVisible()
    await page.goto(link())
    await expect(page.getByRole('dialog')).toContainText('new@orvixbot.example')
    await page.getByRole('button', { name: 'Stay signed out' }).click()
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
    expect(await page.evaluate(() => localStorage.getItem('auth_token'))).toBeNull()
    problems.length = 0
  })
}

test('signing out of an account that a link has opened waits for no question about a typed secret', async ({
  page,
  service,
}) => {
  // Without a listener, Playwright would let the page go.
  page.on('dialog', (question) => question.dismiss())
  await page.goto(`/login?telegram_token=${service.sessions.issueCode('telegram', personOf(service, 'New trader'))}`)
  await expect(page).toHaveURL('/dashboard')
  await visit(page, '/account/demate-accounts')
  await page.getByRole('button', { name: 'Connect Broker Account' }).first().click()
  await page.getByLabel('API Secret *').fill('my-secret-1')
  await page.getByRole('alert').getByRole('button', { name: 'Sign out' }).click()
  await expect(page).toHaveURL('/login')
})

for (const isKept of [false, true]) {
  const shown = isKept ? 'as it was left' : 'anew'
  test(`a Google sign-in that was given up vouches for no later link, where “back” shows the page ${shown}`, async ({
    page,
    service,
  }) => {
    await page.goto('/login')
    // Playwright's browser keeps no page that is left, so here the page stays and hears that it has come back.
    if (isKept) await page.route('**/auth/google?*', (route) => route.fulfill({ status: 204 }))
    await page.getByRole('button', { name: 'Continue with Google' }).click()
    if (isKept) {
      await page.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true })))
    } else {
      await expect(page.getByText('Choose an account')).toBeVisible()
      await page.goBack()
    }
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
    await page.goto(`/login?google_exchange=${service.sessions.issueCode('google', personOf(service, 'New user'))}`)
    await expect(page.getByText('This link has signed you in as new@orvixbot.example.')).toBeVisible()
  })
}

test('a return from Google is known as one, though another tab shows the sign-in page by then', async ({
  page,
  context,
}) => {
  await page.goto('/login')
  await page.getByRole('button', { name: 'Continue with Google' }).click()
  await expect(page.getByText('Choose an account')).toBeVisible()
  const other = await context.newPage()
  await other.goto('/login')
  await expect(other.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  await page.getByRole('link', { name: 'new@orvixbot.example' }).click()
  await expect(page).toHaveURL('/dashboard')
  await expect(page.getByText('This link has signed you in')).toHaveCount(0)
})

for (const path of ['/logout/', '/Logout']) {
  test(`${path} signs out as well`, async ({ page, openAs }) => {
    await openAs('Trader', path)
    await expect(page).toHaveURL('/login')
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()
  })
}

/**
 * Runs in the page. Plays the phone's side of the bridge to the packaged app, and answers the calls of its plug-ins.
 * The app then sends its requests to the address of this page.
 */
function installPhone(): void {
  const headers = {
    App: ['addListener', 'removeListener'],
    LocalNotifications: [
      'addListener',
      'requestPermissions',
      'createChannel',
      'registerActionTypes',
      'cancel',
      'schedule',
    ],
  }
  const PluginHeaders = Object.entries(headers).map(([name, methods]) => ({
    name,
    methods: methods.map((method) => ({ name: method, rtype: method === 'addListener' ? 'callback' : 'promise' })),
  }))
  const nativePromise = (_plugin: string, method: string, options: unknown) => {
    console.info('Phone:', method, JSON.stringify(options))
    return Promise.resolve({ display: 'granted' })
  }
  const nativeCallback = () => Promise.resolve('1')
  const Capacitor = { Plugins: {}, PluginHeaders, nativePromise, nativeCallback }
  Object.assign(window, { androidBridge: {}, Capacitor })
  localStorage.setItem('forced_api_url', location.origin)
}

test('the phone app welcomes whoever signs in', async ({ page }) => {
  await page.addInitScript(installPhone)
  await page.goto('/login')
  const notice = page.waitForEvent('console', (message) => message.text().startsWith('Phone: schedule'))
  await page.getByLabel('Email').fill('trader@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('trader-demo')
  await page.getByRole('button', { name: 'Sign in', exact: true }).click()
  expect((await notice).text()).toMatch(/Welcome back to Orvix Bot.*"foreground":true,"isExactNotification":false/)
  await expect(page).toHaveURL('/dashboard')
})
