import { beforeEach, describe, expect, test, vi } from 'vitest'
import { AppConfig, oauthOrigin, serviceAddress } from './config'

const PRODUCTION = 'https://orvixbot.example'
const DEVELOPMENT = 'https://orvixbot.test'

function openAt(address: string): void {
  const { protocol, hostname, origin } = new URL(address)
  vi.stubGlobal('location', { protocol, hostname, origin })
  Object.defineProperty(window, 'location', { value: globalThis.location, configurable: true })
}

beforeEach(() => {
  localStorage.clear()
  vi.spyOn(console, 'info').mockImplementation(() => undefined)
  openAt('https://elsewhere.example')
})

describe('the origin of the service', () => {
  test.each([
    ['https://orvixbot.example', 'https://orvixbot.example'],
    ['https://any.orvixbot.example', 'https://any.orvixbot.example'],
    ['https://notorvixbot.example', PRODUCTION],
    ['https://abc.tunnel-one.example', 'https://abc.tunnel-one.example'],
    ['https://app.orvixbot.test', 'https://app.orvixbot.test'],
    ['https://other.test', DEVELOPMENT],
    ['http://localhost:5173', DEVELOPMENT],
    ['https://elsewhere.example', PRODUCTION],
  ])('for a page at %s is %s', (page, origin) => {
    openAt(page)
    expect(AppConfig.apiUrl).toBe(origin)
  })

  test.each([
    ['its own key wins', ' https://a.in/ ', { forcedApiUrl: 'https://b.in' }, 'https://a.in/'],
    ['the settings come next', null, { forcedApiUrl: ' https://b.in ' }, 'https://b.in'],
    ['blanks end the search', '  ', { forcedApiUrl: 'https://b.in' }, PRODUCTION],
    ['another type is none', null, { forcedApiUrl: 5 }, PRODUCTION],
  ])('can be forced: %s', (_, own, settings, origin) => {
    if (own !== null) localStorage.setItem('forced_api_url', own)
    localStorage.setItem('app_settings', JSON.stringify(settings))
    expect(AppConfig.apiUrl).toBe(origin)
  })

  test('is the page only when the build says so exactly', () => {
    vi.stubEnv('VITE_USE_SAME_ORIGIN_API', 'yes')
    expect(AppConfig.apiUrl).toBe(PRODUCTION)
    vi.stubEnv('VITE_USE_SAME_ORIGIN_API', '1')
    expect(AppConfig.apiUrl).toBe('https://elsewhere.example')
  })

  test('loses one trailing slash in addresses', () => {
    localStorage.setItem('forced_api_url', 'https://a.in/')
    expect(serviceAddress('/api/v1/bot')).toBe('https://a.in/api/v1/bot')
  })

  test('serves the phone app, whose page has no web address', () => {
    openAt('https://localhost')
    vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
    expect(AppConfig.apiUrl).toBe(PRODUCTION)
    localStorage.setItem('forced_api_url', 'https://a.in/')
    expect(oauthOrigin()).toBe('https://a.in')
  })
})
