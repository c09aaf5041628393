import { messageOf } from '@/shared/answers/failures'
import type { Router } from 'vue-router'

/** Texts for the reasons that the service gives when it sends someone back from Google. */
const TEXTS = new Map([
  [
    'not_configured',
    'Google sign-in is not available. Ask your administrator to set GOOGLE_CLIENT_ID and GOOGLE_CLIENT_SECRET.',
  ],
  ['cancelled', 'Google sign-in was cancelled.'],
  [
    'invalid_state',
    'Google sign-in could not be verified (for example after a long wait or a connection change). Please try Sign in with Google again.',
  ],
  ['missing_code', 'Google did not return an authorization code. Please try again.'],
  ['token_failed', 'Could not verify Google sign-in. Please try again.'],
  ['profile_failed', 'Could not load your Google profile. Please try again.'],
  ['email_not_verified', 'Your Google account must have a verified email address.'],
  ['account_conflict', 'This email is already used with a different sign-in method.'],
  ['invalid_link', 'This Google link is invalid or expired. Open Profile and use Connect Google again.'],
  ['email_mismatch', 'Google account email must match your Orvix Bot account email.'],
  ['already_linked', 'Google is already linked to this account or could not be linked.'],
])

export const googleErrorMessage = (code: string): string =>
  TEXTS.get(code) ?? 'Sign-in with Google could not be completed. Please try again.'

/** Returns the failure's own message, or `fallback` if that says nothing that helps. */
export function errorMessageOr(failure: unknown, fallback: string): string {
  const message = messageOf(failure, fallback)
  return message.trim() && message !== 'An error occurred' ? message : fallback
}

/** Takes a Google return out of the address, so that a reload doesn't handle it again. */
export function clearGoogleQuery(router: Router): void {
  const { path, query } = router.currentRoute.value
  const { google_error, google_exchange, ...rest } = query
  if (google_error === undefined && google_exchange === undefined) return
  void router.replace({ path, query: rest })
}
