/**
 * How many sign-in flows wait for a Google return. In the phone app such a return reaches two listeners: the root
 * component and the flow that opened the in-app browser. While a flow waits, the return belongs to it alone, so that a
 * one-time token is exchanged once.
 */
let waiting = 0

export const isGoogleReturnAwaited = () => waiting > 0

/** Claims the next return for a flow. The returned function gives the claim back, once. */
export function awaitGoogleReturn(): () => void {
  waiting += 1
  let held = true
  return () => {
    if (held) waiting -= 1
    held = false
  }
}
