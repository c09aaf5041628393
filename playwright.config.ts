import { defineConfig, devices } from '@playwright/test'
import { capacity } from './scripts/capacity.mjs'
import { knownChromium } from './scripts/machine.mjs'

// Browsers read and write the names of files by the locale, and containers often have none.
process.env.LC_ALL = 'C.UTF-8'

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // A large machine keeps two processors for the other checks, which run at the same time.
  workers: Math.max(Math.min(4, capacity), capacity - 2),
  reporter: [['list']],
  // All tests and checks run at the same time, so a page may load slowly.
  timeout: 90_000,
  expect: { timeout: 30_000 },
  use: {
    ...devices['Desktop Chrome'],
    viewport: { width: 1366, height: 768 },
    timezoneId: 'Asia/Kolkata',
    locale: 'en-IN',
    // The tests' server signs its certificate itself.
    ignoreHTTPSErrors: true,
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: knownChromium() },
  },
  projects: [
    { name: 'desktop', testIgnore: '**/*.phone.test.ts' },
    { name: 'phone', testMatch: '**/*.phone.test.ts', use: phone },
  ],
})
