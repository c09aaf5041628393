/** Milliseconds that a file's answer may take. */
const PATIENCE = 5000

async function replace(address: string): Promise<void> {
  const signal = AbortSignal.timeout(PATIENCE)
  const held = await fetch(address, { cache: 'force-cache', signal })
  const isWrong = !held.ok || held.headers.get('Content-Type')?.startsWith('text/html')
  if (isWrong) await fetch(address, { cache: 'reload', signal })
}

/**
 * Asks again for files of the client that the browser holds wrongly. Between two releases a server may have sent the
 * page in place of a file. The browser can keep that for days, and loading the page anew doesn't change it.
 */
export async function replaceWrongFiles(): Promise<void> {
  const own = `${window.location.origin}/assets/`
  const files = performance.getEntriesByType('resource').filter(({ name }) => name.startsWith(own))
  await Promise.allSettled(files.map(({ name }) => replace(name)))
}
