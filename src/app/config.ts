import { buildSettings } from '@/shared/buildSettings'
import { isNativeApp } from '@/shared/page/nativeApp'

const LOCAL_HOSTS = new Set(['localhost', '127.0.0.1', '[::1]'])
const LOCAL_SUFFIXES = ['.local', '.test', '.localhost']

/** The origin of the service, worked out at each read, so that a forced origin takes effect at once. */
export const AppConfig = {
  get apiUrl(): string {
    return getApiUrl()
  },
}

function getApiUrl(): string {
  const forced = forcedOrigin()
  if (forced) {
    console.info('[AppConfig] Using forced API URL:', forced)
    return forced
  }
  const { productionOrigin, developmentOrigin, deploymentHosts, tunnelSuffixes, sameOriginApi } = buildSettings
  if (typeof window === 'undefined' || isNativeApp()) return productionOrigin

  const { origin, hostname } = window.location
  if (sameOriginApi) return origin
  if (tunnelSuffixes.some((suffix) => hostname.endsWith(suffix))) return origin
  const productionHost = new URL(productionOrigin).hostname
  if (deploymentHosts.includes(hostname)) return origin
  if (hostname === productionHost || hostname.endsWith(`.${productionHost}`)) return origin
  if (LOCAL_HOSTS.has(hostname) || LOCAL_SUFFIXES.some((suffix) => hostname.endsWith(suffix))) return developmentOrigin
  return productionOrigin
}

/**
 * Returns the origin that the user forces on the profile screen, or an empty text. Blanks alone count as none, and the
 * settings are not looked at then.
 */
function forcedOrigin(): string {
  if (typeof window === 'undefined') return ''
  try {
    const own = localStorage.getItem('forced_api_url')
    if (own) return own.trim()
    const settings = JSON.parse(localStorage.getItem('app_settings') ?? 'null') as { forcedApiUrl?: unknown } | null
    return typeof settings?.forcedApiUrl === 'string' ? settings.forcedApiUrl.trim() : ''
  } catch {
    return ''
  }
}

/** Builds an address of the service. `path` begins with "/", so one trailing "/" of the origin is dropped. */
export function serviceAddress(path: string): string {
  return AppConfig.apiUrl.replace(/\/$/, '') + path
}

/**
 * Returns the origin where the service's Google sign-in page is opened. In the phone app that is the service's own,
 * since the app's page has no web address.
 */
export function oauthOrigin(): string {
  if (typeof window === 'undefined') return ''
  return isNativeApp() ? serviceAddress('') : window.location.origin
}

/** Hour and minute of the warning's start, then of its end, as the build sets them. */
const maintenanceTimes = buildSettings.maintenanceWindow.map((text) => parseInt(text, 10))

/** The start and end of the daily maintenance warning, in market time. */
export const MAINTENANCE_WINDOW = {
  warningStartHour: maintenanceTimes[0] ?? 15,
  warningStartMinute: maintenanceTimes[1] ?? 55,
  warningEndHour: maintenanceTimes[2] ?? 16,
  warningEndMinute: maintenanceTimes[3] ?? 2,
}
