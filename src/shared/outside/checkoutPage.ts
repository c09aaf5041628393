import { buildSettings } from '@/shared/buildSettings'

/** Tells whether the page may be sent to this address for a payment. */
export function isAllowedCheckoutUrl(address: string): boolean {
  if (!URL.canParse(address)) return false
  const { protocol, hostname, origin } = new URL(address)
  if (buildSettings.isDemo && origin === window.location.origin) return true
  return (
    protocol === 'https:' &&
    buildSettings.checkoutHosts.some((host) => hostname === host || hostname.endsWith(`.${host}`))
  )
}
