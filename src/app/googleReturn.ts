/**
 * In the phone app a Google return reaches two listeners: the root component and the sign-in flow that opened the
 * in-app browser. While a flow waits, the return is its own, so that a one-time token is exchanged once.
 */
let waiting = 0

export const isGoogleReturnAwaited = () => waiting > 0

/** Claims the next return. Returns how to give the claim back, once. */
export function awaitGoogleReturn(): () => void {
  waiting += 1
  let held = true
  return () => {
    if (held) waiting -= 1
    held = false
  }
}
