/** Returns the text for a failed password sign-in. The service gives its reason only in the wording of its message. */
export function signInFailureText(failure: unknown): string {
  const text = messageOf(failure).toLowerCase()
  if (text.includes('csrf') || text.includes('419')) return 'Session expired. Reload the page, then sign in again.'
  if (text.includes('invalid credentials')) return WRONG_CREDENTIALS
  return 'Sign-in failed. Check your connection and try again.'
}

export const WRONG_CREDENTIALS = 'Wrong email or password. Try again.'

function messageOf(failure: unknown): string {
  if (failure instanceof Error) return failure.message
  if (typeof failure === 'string') return failure
  return JSON.stringify(failure) ?? 'Unknown error'
}
