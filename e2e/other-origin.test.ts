import { expect, hearsNotifications, serveClient, test } from './fixtures'

/** What a service has to allow the client's page where the two don't share an origin. */
const cors = {
  origin: true,
  credentials: true,
  methods: ['GET', 'POST', 'PUT', 'DELETE'],
  allowedHeaders: ['Authorization', 'Content-Type', 'X-XSRF-TOKEN'],
}

test('a service on another origin signs people in, reaches them live and learns which screens they opened', async ({
  page,
  service,
}) => {
  const { origin, close } = await serveClient(service, { name: 'cors', config: () => ({ preview: { cors } }) })
  await page.addInitScript((address) => localStorage.setItem('forced_api_url', address), origin)
  const asked = new Set<string>()
  page.on('request', (request) => {
    if (['xhr', 'fetch'].includes(request.resourceType())) asked.add(new URL(request.url()).origin)
  })

  await page.goto('/login')
  await page.getByLabel('Email').fill('trader@orvixbot.example')
  await page.getByLabel('Password', { exact: true }).fill('trader-demo')
  const signIn = page.waitForRequest(`${origin}/api/v1/login`)
  const joined = hearsNotifications(page, 11)
  await page.getByRole('button', { name: 'Sign in', exact: true }).click()
  expect(await (await signIn).headerValue('X-XSRF-TOKEN')).toBeTruthy()
  await joined
  await expect(page).toHaveURL('/dashboard')

  await page.reload()
  await expect(page.getByRole('heading', { name: 'Dashboard' })).toBeVisible()
  const opened = () => service.world.sentActivities.map(({ person, path }) => [person?.id, path])
  await expect.poll(opened).toContainEqual([11, '/dashboard'])
  expect([...asked]).toEqual([origin])
  await close()
})
