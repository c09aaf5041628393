/**
 * How many milliseconds the other site may take to show its page. If this one is still seen by then, it stays: browsers
 * don't tell of that.
 */
const LONGEST_WAY = 20_000

/**
 * Sends the whole page to an address. The promise ends once the page is seen again: after a step back, or on a phone,
 * which opens the address beside the app. It also ends if the page is never left, as when the other site doesn't answer
 * or the user stops the loading.
 */
export function leaveFor(address: string): Promise<void> {
  return new Promise((resolve) => {
    const listening = new AbortController()
    const { signal } = listening
    const end = () => {
      listening.abort()
      clearTimeout(timer)
      resolve()
    }
    const endIfSeen = () => document.visibilityState === 'visible' && end()
    const timer = setTimeout(endIfSeen, LONGEST_WAY)
    window.addEventListener('pageshow', ({ persisted }) => persisted && end(), { signal })
    document.addEventListener('visibilitychange', endIfSeen, { signal })
    window.location.assign(address)
  })
}
