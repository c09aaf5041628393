import { buildSettings } from '@/shared/buildSettings'
import { isNativeApp } from '@/shared/page/nativeApp'

const LOCAL_HOSTS = new Set(['localhost', '127.0.0.1', '[::1]'])
const LOCAL_SUFFIXES = ['.local', '.test', '.localhost']

/** The origin of the service. Worked out anew at each read, so that a forced origin takes effect at once. */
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

/** The origin that the user forces on the profile screen. Blanks alone count as "none", and end the search. */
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

/** An address of the service: one trailing "/" of the origin is dropped. `path` begins with "/". */
export function serviceAddress(path: string): string {
  return AppConfig.apiUrl.replace(/\/$/, '') + path
}

/** Where the service's Google sign-in page is opened. The phone app's own page has no web address. */
export function oauthOrigin(): string {
  if (typeof window === 'undefined') return ''
  return isNativeApp() ? serviceAddress('') : window.location.origin
}

const [startHour, startMinute, endHour, endMinute] = buildSettings.maintenanceWindow.map((text) => parseInt(text, 10))

/** The daily maintenance warning, in market time. */
export const MAINTENANCE_WINDOW = {
  warningStartHour: startHour ?? 15,
  warningStartMinute: startMinute ?? 55,
  warningEndHour: endHour ?? 16,
  warningEndMinute: endMinute ?? 2,
}
