import { buildSettings } from '@/shared/buildSettings'
import { isNativeApp } from '@/shared/page/nativeApp'
import { isClientPath } from './clientPath'

/**
 * The origin for addresses of this client that others open. The phone app's own page has no web address, so the
 * website's is given there.
 */
export const siteOrigin = () => (isNativeApp() ? new URL(buildSettings.productionOrigin).origin : location.origin)

/**
 * Where a link leads that opens in a new tab. The phone app has no tabs, and an iPhone would look for another app to open
 * a path of this client.
 */
export const newTabLink = (href: string) => ({
  href,
  target: isNativeApp() && isClientPath(href) ? undefined : '_blank',
})

/** Opens an outside address in a new tab that can't reach back. Anything but http(s) stays closed. */
export function openExternal(address?: string | null): boolean {
  if (!isWebAddress(address)) return false
  window.open(address, '_blank', 'noopener,noreferrer')
  return true
}

const protocolOf = (address: string) => (URL.canParse(address) ? new URL(address).protocol : '')

/**
 * Tells whether an address may be opened although it may lead to this client. There it is held to the rules for paths.
 */
function isHarmlessHere(address: string): boolean {
  const { origin, pathname } = new URL(address)
  return origin !== location.origin || isClientPath(pathname)
}

/** Tells whether a text from outside may be shown as a link to a website. */
export const isWebAddress = (address?: string | null): address is string =>
  !!address && ['http:', 'https:'].includes(protocolOf(address)) && isHarmlessHere(address)

/**
 * Reads where a link from outside may lead: to a site, a mail, a call or a path of this client. Anything else is no
 * link.
 */
export function linkAddress(address?: string | null): string | undefined {
  if (!address) return undefined
  if (isClientPath(address) || isWebAddress(address)) return address
  return ['mailto:', 'tel:'].includes(protocolOf(address)) ? address : undefined
}
