import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { useSettingsStore } from './settingsStore'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

const DEFAULTS = { autoRefreshEnabled: false, autoRefreshInterval: 5, forcedApiUrl: null }

it.each([
  {
    stored: '{"autoRefreshEnabled":true,"autoRefreshInterval":2}',
    read: { autoRefreshEnabled: true, autoRefreshInterval: 2 },
  },
  { stored: '{"autoRefreshEnabled":"yes","autoRefreshInterval":"x","forcedApiUrl":{}}', read: {} },
  { stored: 'null', read: {} },
  { stored: '[1]', read: {} },
  { stored: '{"forcedApiUrl":"https://a.example"}', read: { forcedApiUrl: 'https://a.example' } },
  {
    stored: '{"forcedApiUrl":"https://a.example"}',
    forced: 'https://b.example',
    read: { forcedApiUrl: 'https://b.example' },
  },
])('reads $stored by itself', ({ stored, forced, read }) => {
  localStorage.setItem('app_settings', stored)
  if (forced) localStorage.setItem('forced_api_url', forced)
  expect(useSettingsStore()).toMatchObject({ ...DEFAULTS, ...read })
})

it('logs a text that is no JSON and keeps what it has', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  localStorage.setItem('app_settings', '{')
  const store = useSettingsStore()
  store.loadFromLocalStorage()
  expect(log).toHaveBeenCalledWith('Error loading settings:', expect.anything())
  expect(store).toMatchObject(DEFAULTS)
})

it.each([
  [2, 5],
  [60, 60],
  [1000, 300],
])('holds an interval of %i seconds as %i', (asked, kept) => {
  useSettingsStore().setAutoRefreshInterval(asked)
  setActivePinia(createPinia())
  const next = useSettingsStore()
  next.loadFromLocalStorage()
  expect(next.refreshIntervalMs).toBe(kept * 1000)
})

it.each([
  { address: ' https://a.example ', kept: 'https://a.example', own: 'https://a.example', isForced: true },
  { address: '   ', kept: '', own: null, isForced: false },
  { address: null, kept: null, own: null, isForced: false },
])('forces the address "$address"', ({ address, kept, own, isForced }) => {
  localStorage.setItem('forced_api_url', 'https://former.example')
  const changed = vi.fn()
  const listener = (event: Event) => changed((event as CustomEvent).detail)
  window.addEventListener('api-url-changed', listener)
  const store = useSettingsStore()
  store.setForcedApiUrl(address)
  window.removeEventListener('api-url-changed', listener)
  expect(store.forcedApiUrl).toBe(kept)
  expect(store.isApiUrlForced).toBe(isForced)
  expect(localStorage.getItem('forced_api_url')).toBe(own)
  expect(changed).toHaveBeenCalledExactlyOnceWith({ url: kept })
})
