/** Takes parameters out of the address. It is no move: the screen stays, and so does what the router notes of it. */
export function dropQuery(...names: string[]): void {
  const { pathname, searchParams, hash } = new URL(window.location.href)
  for (const name of names) searchParams.delete(name)
  const current = pathname + (searchParams.size ? `?${searchParams}` : '') + hash
  // Without its new address there, the next move would write the old one into the history again.
  window.history.replaceState({ ...window.history.state, current }, '', current)
}
