/**
 * Rules for the address of an existing account. They only catch a slip of the keyboard; the service knows which
 * addresses exist.
 */
export const knownEmailRules = [
  (email: string) => Boolean(email) || 'Enter your email',
  (email: string) => /.+@.+\..+/.test(email) || 'Enter a valid email address',
]
