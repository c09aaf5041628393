import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { expect } from '@playwright/test'

export interface WebkitPage {
  goto: (url: string) => Promise<void>
  /** Runs a function in the page, where it sees nothing of what surrounds it here. */
  evaluate: <Result, Args extends unknown[]>(run: (...args: Args) => Result, ...args: Args) => Promise<Result>
  type: (selector: string, text: string) => Promise<void>
  click: (selector: string) => Promise<void>
}

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const address = server.address()
  server.close()
  return typeof address === 'object' ? (address?.port ?? 0) : 0
}

/**
 * Opens a page in WebKit, on a screen that nobody sees, for as long as `use` takes. It speaks WebDriver's protocol,
 * since Playwright only drives a WebKit of its own, which has to be downloaded.
 */
export async function inWebkit(driverPath: string, use: (page: WebkitPage) => Promise<void>): Promise<void> {
  const port = await freePort()
  const screen = spawn('Xvfb', ['-displayfd', '1'], { stdio: ['ignore', 'pipe', 'ignore'] })
  // Also comes when the output ends, since there may be no place for a screen.
  await once(screen.stdout, 'readable')
  const display = String(screen.stdout.read() ?? '').trim()
  if (!display) throw new Error('Xvfb has not started')
  // On a desktop with Wayland, the browser would open there instead. A proxy would come between it and its driver.
  const env = { ...process.env, DISPLAY: `:${display}`, GDK_BACKEND: 'x11', no_proxy: '127.0.0.1' }
  const driver = spawn(driverPath, ['-p', `${port}`], { env })

  const post = async (path: string, body: object) => {
    const answer = await fetch(`http://127.0.0.1:${port}/session${path}`, {
      method: 'POST',
      body: JSON.stringify(body),
      // Ends before the test runs out of time, so that driver and browser are ended too.
      signal: AbortSignal.timeout(30_000),
    })
    const { value } = await answer.json()
    if (!answer.ok) throw new Error(`${path}: ${value.message}`)
    return value
  }
  try {
    await expect(() => fetch(`http://127.0.0.1:${port}/status`)).toPass()
    const { sessionId } = await post('', { capabilities: { alwaysMatch: { acceptInsecureCerts: true } } })
    const find = async (selector: string) => {
      const found = await post(`/${sessionId}/element`, { using: 'css selector', value: selector })
      return `/${sessionId}/element/${Object.values(found)[0]}`
    }
    await use({
      goto: (url) => post(`/${sessionId}/url`, { url }),
      evaluate: (run, ...args) => post(`/${sessionId}/execute/sync`, { script: `return (${run})(...arguments)`, args }),
      type: async (selector, text) => post(`${await find(selector)}/value`, { text }),
      click: async (selector) => post(`${await find(selector)}/click`, {}),
    })
  } finally {
    driver.kill()
    // The browser ends with its screen.
    screen.kill()
  }
}
