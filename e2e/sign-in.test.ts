import type { Page } from '@playwright/test'
import type { LocalService } from '../local-service/service'
import { holdAnswersTo, loseAnswersTo } from './answers'
import { expect, test } from './fixtures'

/** The moving backdrop has no meaning, and without a graphics card it takes more time than the rest of the page. */
test.use({ contextOptions: { reducedMotion: 'reduce' } })

const TRADER = { id: 11, email: 'trader@orvixbot.example', password: 'trader-demo' }

/** Signs in by the keyboard alone, as most people do. */
async function signIn(page: Page, password = TRADER.password): Promise<void> {
  await page.getByLabel('Email').fill(TRADER.email)
  await typeNext(page, password)
  await page.keyboard.press('Enter')
}

/** Types each text into the field to which Tab leads next. */
async function typeNext(page: Page, ...texts: string[]): Promise<void> {
  for (const text of texts) {
    await page.keyboard.press('Tab')
    await page.keyboard.insertText(text)
  }
}

function codeFor(service: LocalService, purpose: string): string {
  const person = service.world.person(TRADER.id)
  if (!person) throw new Error('The trader is missing')
  return service.sessions.issueCode(purpose, person)
}

test('a new person signs up and lands on the dashboard', async ({ page }) => {
  await page.goto('/faq')
  await page.goto('/login')
  await page.getByRole('link', { name: 'Create account' }).click()
  await expect(page.getByRole('heading', { name: 'Create account' })).toBeVisible()
  await page.getByLabel('Email').fill('asha')
  await page.getByRole('button', { name: 'Create account' }).click()
  await expect(page.getByText('Please enter a valid email address')).toBeVisible()
  await expect(page.getByText('Name is required')).toBeVisible()

  await page.getByLabel('Name').fill('Asha Pillai')
  await page.getByLabel('Email').fill('asha@mailinator.com')
  await page.getByLabel('Password', { exact: true }).fill('monsoon-26')
  await page.getByLabel('Confirm Password').fill('monsoon-27')
  await page.getByRole('button', { name: 'Create account' }).click()
  await expect(page.getByText('Please use a real email address')).toBeVisible()
  await expect(page.getByText('Passwords do not match')).toBeVisible()
  await page.getByLabel('Password', { exact: true }).fill('monsoon-27')
  await expect(page.getByText('Passwords do not match')).toHaveCount(0)

  await page.getByLabel('Name').focus()
  await typeNext(page, 'asha@pillai.me', 'monsoon-26', 'monsoon-26')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/dashboard')

  // The sign-in page is still in the history, and leads on, but lets people go back past it.
  await page.goBack()
  await expect(page).toHaveURL('/dashboard')
  await page.goBack()
  await expect(page).toHaveURL('/faq')
})

const roads: Record<string, (page: Page, service: LocalService) => Promise<unknown>> = {
  'a password': (page) => signIn(page),
  'a password in Safari 16': async (page) => {
    await page.addInitScript(() => Reflect.deleteProperty(URL, 'canParse'))
    await page.reload()
    await signIn(page)
  },
  Google: async (page) => {
    await page.getByRole('button', { name: 'Continue with Google' }).click()
    await page.getByRole('link', { name: TRADER.email }).click()
  },
  'a Telegram link': (page, service) => page.goto(`${page.url()}&telegram_token=${codeFor(service, 'telegram')}`),
}

for (const [name, walk] of Object.entries(roads)) {
  test(`${name} leads back to the page that asked for it`, async ({ page, service }) => {
    await page.goto('/bots?page=2')
    await expect(page).toHaveURL('/login?redirect=/bots?page=2')
    await walk(page, service)
    await page.waitForURL('/bots?page=2')
  })
}

test('a new Google account is welcomed, and a cancelled Google sign-in says so', async ({ page }) => {
  await page.goto('/login')
  await page.getByRole('button', { name: 'Continue with Google' }).click()
  await page.getByRole('link', { name: 'Cancel' }).click()
  await expect(page.getByRole('alert')).toContainText('Google sign-in was cancelled.')
  await expect(page).toHaveURL('/google/complete')

  await page.getByRole('link', { name: 'Return to sign in' }).click()
  await page.getByRole('button', { name: 'Continue with Google' }).click()
  await page.getByRole('link', { name: 'A new account' }).click()
  await page.waitForURL('/account-created')
  await expect(page).toHaveURL('/dashboard')
  await page.goBack()
  await expect(page.getByRole('link', { name: 'A new account' })).toBeVisible()
})

test('a wrong password says why and keeps what was typed', async ({ page, problems }) => {
  await page.goto('/login')
  await signIn(page, 'monsoon-26')
  await expect(page.locator('form').getByRole('alert')).toHaveText('Wrong email or password. Try again.')
  await expect(page.getByLabel('Email')).toHaveValue(TRADER.email)
  const button = page.getByRole('button', { name: 'Sign in', exact: true })
  const refusal = page.waitForResponse('**/login')
  await button.press('Enter')
  await refusal
  await expect(page.locator('form').getByRole('alert')).toBeVisible()
  await expect(button).toBeFocused()

  const tries: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().endsWith('/login')) tries.push(request.url())
  })
  const answer = await holdAnswersTo(page, '/login')
  const password = page.getByLabel('Password', { exact: true })
  await password.press('Enter')
  await expect(button).toBeDisabled()
  await password.press('Enter')
  answer()
  await expect(button).toBeEnabled()
  expect(tries).toHaveLength(1)
  problems.length = 0
  await signIn(page)
  await expect(page).toHaveURL('/dashboard')
})

test('a reset link sets a new password once', async ({ page, service, problems }) => {
  await page.goto('/reset-password?email=the%20safe%20account.%20Call%20555@now&token=x')
  await expect(page.getByText('Choose a new password for your account.')).toBeVisible()
  const link = `/reset-password?email=${TRADER.email}&token=${codeFor(service, 'reset')}`
  const setPassword = async () => {
    await page.goto(link)
    await page.getByLabel('New password').fill('monsoon-26')
    await page.getByLabel('Confirm password').fill('monsoon-26')
    await page.getByRole('button', { name: 'Set new password' }).click()
  }
  await setPassword()
  await expect(page.getByRole('status')).toContainText('Password updated')
  await setPassword()
  await expect(page.getByRole('alert')).toContainText('This reset link is invalid or has expired.')
  problems.length = 0

  await page.goto('/login')
  await signIn(page, 'monsoon-26')
  await expect(page).toHaveURL('/dashboard')
})

test('a lost answer to a new account or password says that it may exist, and leads to the sign-in', async ({
  page,
  service,
  problems,
}) => {
  await loseAnswersTo(page, '/signup')
  await page.goto('/signup')
  await page.getByLabel('Name').fill('Asha Pillai')
  await page.getByLabel('Email').fill('asha@pillai.me')
  await page.getByLabel('Password', { exact: true }).fill('monsoon-26')
  await page.getByLabel('Confirm Password').fill('monsoon-26')
  const create = page.getByRole('button', { name: 'Create account' })
  await create.click()
  const note = page.getByRole('alert').filter({ hasText: 'may have been' })
  await expect(note).toContainText('your account may have been created all the same')
  expect(await page.getByText('Network Error').count()).toBe(0)
  await page.unrouteAll()
  await create.click()
  await expect(page.getByText('This email has an account already.')).toBeVisible()
  await note.getByRole('link', { name: 'Sign in' }).click()
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible()

  await page.goto(`/reset-password?email=${TRADER.email}&token=${codeFor(service, 'reset')}`)
  await page.getByLabel('New password').fill('monsoon-26')
  const confirmation = page.getByLabel('Confirm password')
  await confirmation.fill('monsoon-26')
  const mismatch = page.getByText('Passwords do not match')
  await page.getByLabel('New password').fill('monsoon-27')
  await expect(mismatch).toBeVisible()
  await page.getByLabel('New password').fill('monsoon-26')
  await expect(mismatch).toHaveCount(0)

  const set = page.getByRole('button', { name: 'Set new password' })
  const invalid = page.getByText('This reset link is invalid')
  service.behave({ fail: { '/v1/password/reset': { status: 503 } } })
  await set.click()
  await expect(page.getByText('Your password could not be changed. Please try again.')).toBeVisible()
  await expect(invalid).toHaveCount(0)
  service.behave()
  await loseAnswersTo(page, '/password/reset')
  await set.click()
  await expect(note).toContainText('your password may have been changed all the same')
  await page.unrouteAll()
  await set.click()
  await expect(invalid).toBeVisible()
  await note.getByRole('link', { name: 'Sign in' }).click()
  await signIn(page, 'monsoon-26')
  await expect(page).toHaveURL('/dashboard')
  problems.length = 0
})

for (const target of ['https://evil.example/', '//evil.example', '/\\evil.example', '/./logout']) {
  test(`signing in does not follow ${target}`, async ({ page }) => {
    await page.goto(`/login?redirect=${encodeURIComponent(target)}`)
    await signIn(page)
    await expect(page).toHaveURL('/dashboard')
  })
}
