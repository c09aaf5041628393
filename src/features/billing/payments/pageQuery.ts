/**
 * Takes parameters out of the address without a navigation: the screen stays, and so does what the router notes of it.
 */
export function dropQuery(...names: string[]): void {
  const { pathname, searchParams, hash } = new URL(window.location.href)
  for (const name of names) searchParams.delete(name)
  const current = pathname + (searchParams.size ? `?${searchParams}` : '') + hash
  // The router keeps the address in `current`. Without the new one there, the next navigation would write the old one
  // into the history again.
  window.history.replaceState({ ...window.history.state, current }, '', current)
}
