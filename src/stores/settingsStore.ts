import { defineStore } from 'pinia'
import { computed, ref } from 'vue'
import { logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import type { AppSettings } from '@/types/system'

const SETTINGS_KEY = 'app_settings'

/**
 * Storage key of the forced address. The client's configuration reads it first, so it counts more than the same value
 * among the settings.
 */
const FORCED_API_KEY = 'forced_api_url'

const defaults: AppSettings = { autoRefreshEnabled: false, autoRefreshInterval: 5, forcedApiUrl: null }
const SHORTEST_INTERVAL = 5
const LONGEST_INTERVAL = 300

/** Reads the stored settings. A field of the wrong form reads as its default. */
function settingsIn(text: string): AppSettings {
  const stored: unknown = JSON.parse(text)
  if (!isRecord(stored)) return defaults
  const { autoRefreshEnabled, autoRefreshInterval, forcedApiUrl } = stored
  return {
    autoRefreshEnabled: typeof autoRefreshEnabled === 'boolean' ? autoRefreshEnabled : defaults.autoRefreshEnabled,
    autoRefreshInterval: typeof autoRefreshInterval === 'number' ? autoRefreshInterval : defaults.autoRefreshInterval,
    forcedApiUrl: typeof forcedApiUrl === 'string' ? forcedApiUrl : defaults.forcedApiUrl,
  }
}

/** The client's own settings on this device. They outlive every session. */
export const useSettingsStore = defineStore('settingsStore', () => {
  const autoRefreshEnabled = ref(defaults.autoRefreshEnabled)
  const autoRefreshInterval = ref(defaults.autoRefreshInterval)
  const forcedApiUrl = ref(defaults.forcedApiUrl)

  const refreshIntervalMs = computed(() => autoRefreshInterval.value * 1000)
  const isApiUrlForced = computed(() => Boolean(forcedApiUrl.value))

  function loadFromLocalStorage(): void {
    const text = localStorage.getItem(SETTINGS_KEY)
    if (text) {
      try {
        const stored = settingsIn(text)
        autoRefreshEnabled.value = stored.autoRefreshEnabled
        autoRefreshInterval.value = stored.autoRefreshInterval
        forcedApiUrl.value = stored.forcedApiUrl
      } catch (error) {
        logFailure(error, 'Error loading settings:')
      }
    }
    const forced = localStorage.getItem(FORCED_API_KEY)
    if (forced) forcedApiUrl.value = forced
  }

  function saveToLocalStorage(): void {
    const settings: AppSettings = {
      autoRefreshEnabled: autoRefreshEnabled.value,
      autoRefreshInterval: autoRefreshInterval.value,
      forcedApiUrl: forcedApiUrl.value,
    }
    localStorage.setItem(SETTINGS_KEY, JSON.stringify(settings))
    if (forcedApiUrl.value) localStorage.setItem(FORCED_API_KEY, forcedApiUrl.value)
    else localStorage.removeItem(FORCED_API_KEY)
  }

  function setAutoRefreshEnabled(on: boolean): void {
    autoRefreshEnabled.value = on
    saveToLocalStorage()
  }

  function setAutoRefreshInterval(seconds: number): void {
    autoRefreshInterval.value = Math.min(LONGEST_INTERVAL, Math.max(SHORTEST_INTERVAL, seconds))
    saveToLocalStorage()
  }

  function setForcedApiUrl(address?: string | null): void {
    forcedApiUrl.value = address ? address.trim() : null
    saveToLocalStorage()
    window.dispatchEvent(new CustomEvent('api-url-changed', { detail: { url: forcedApiUrl.value } }))
  }

  const clearForcedApiUrl = () => setForcedApiUrl(null)

  // The settings are read for the first screen that uses them. A screen that needs later changes of another tab reads
  // them again.
  loadFromLocalStorage()

  return {
    autoRefreshEnabled,
    autoRefreshInterval,
    forcedApiUrl,
    refreshIntervalMs,
    isApiUrlForced,
    loadFromLocalStorage,
    saveToLocalStorage,
    setAutoRefreshEnabled,
    setAutoRefreshInterval,
    setForcedApiUrl,
    clearForcedApiUrl,
  }
})
