/**
 * Returns the part of the page's host before the production domain, such as "staging", and an empty text on other
 * hosts.
 */
export function hostLabel(hostname: string, productionDomain: string): string {
  const host = hostname.toLowerCase()
  const ending = `.${productionDomain.toLowerCase()}`
  return host.endsWith(ending) ? host.slice(0, -ending.length) : ''
}
