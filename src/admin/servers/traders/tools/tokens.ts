const SHOWN = 4
const MOST_HIDDEN = 20

/** Shows only the ends of a secret, and nothing of a short one. */
export function maskToken(token: string): string {
  if (!token) return '—'
  if (token.length <= 2 * SHOWN) return '*'.repeat(token.length)
  const hidden = Math.min(MOST_HIDDEN, token.length - 2 * SHOWN)
  return token.slice(0, SHOWN) + '*'.repeat(hidden) + token.slice(-SHOWN)
}
