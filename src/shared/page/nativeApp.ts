/** Whether the client runs inside the phone app. */
export function isNativeApp(): boolean {
  if (typeof window === 'undefined') return false
  const { protocol, hostname } = window.location
  if ('Capacitor' in window && bridgeIsNative()) return true
  if (protocol === 'capacitor:') return true
  return hostname === '' && protocol !== 'http:' && protocol !== 'https:'
}

/** Asks the phone app's bridge. Its web package leaves an object on every page, so the object alone proves nothing. */
function bridgeIsNative(): boolean {
  const bridge = (window as { Capacitor?: { isNativePlatform?: () => boolean } }).Capacitor
  return bridge?.isNativePlatform?.() ?? true
}
