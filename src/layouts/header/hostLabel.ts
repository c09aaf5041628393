/** The part of the page's host before the production domain, such as "staging"; nothing on other hosts. */
export function hostLabel(hostname: string, productionDomain: string): string {
  const host = hostname.toLowerCase()
  const ending = `.${productionDomain.toLowerCase()}`
  return host.endsWith(ending) ? host.slice(0, -ending.length) : ''
}
