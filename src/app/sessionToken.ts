/** Storage key of the session's token. */
export const TOKEN_KEY = 'auth_token'

export const bearer = (token: string) => `Bearer ${token}`
