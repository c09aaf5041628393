import { ALLOWED_ENDINGS, BLOCKED_DOMAINS, RESERVED_ENDINGS } from './emailLists'

const INVALID = 'Please enter a valid email address'
const NOT_REAL = 'Please use a real email address'

/** Checks whether a new account may have this address. Returns true, or what is wrong with it. */
export function checkNewEmail(email: string): true | string {
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(email) || email.includes('..')) return INVALID
  const domain = email.slice(email.indexOf('@') + 1).toLowerCase()
  const ending = domain.slice(domain.lastIndexOf('.') + 1)
  if (!/^[a-z]{2,}$/.test(ending)) return INVALID
  if (RESERVED_ENDINGS.has(ending)) return NOT_REAL
  if (!ALLOWED_ENDINGS.has(ending)) return 'Please use an email with a valid domain'
  return BLOCKED_DOMAINS.has(domain) ? NOT_REAL : true
}
