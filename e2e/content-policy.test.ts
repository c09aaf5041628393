import { expect, test } from './fixtures'

test('markup that gets into a page runs nothing, frames nothing and moves no address', async ({ page, problems }) => {
  const answer = await page.goto('/login')
  expect(answer?.headers()).toMatchObject({
    'content-security-policy': "frame-ancestors 'none'",
    'x-content-type-options': 'nosniff',
    'referrer-policy': 'strict-origin',
  })

  const refused = await page.evaluate(async () => {
    const found: string[] = []
    document.addEventListener('securitypolicyviolation', ({ effectiveDirective }) => found.push(effectiveDirective))
    const markup = `<base href="https://else.example/"><img src="x" onerror="document.title = 'run'">
      <iframe src="https://else.example/"></iframe><object data="https://else.example/"></object>`
    document.body.append(document.createRange().createContextualFragment(markup))
    document.body.append(Object.assign(document.createElement('script'), { text: 'document.title = "run"' }))
    document.body.append(Object.assign(document.createElement('script'), { src: 'https://else.example/a.js' }))
    while (found.length < 6) await new Promise(requestAnimationFrame)
    return found.sort()
  })
  expect(refused).toEqual([
    'base-uri',
    'frame-src',
    'object-src',
    'script-src-attr',
    'script-src-elem',
    'script-src-elem',
  ])
  await expect(page).not.toHaveTitle('run')
  problems.length = 0
})
