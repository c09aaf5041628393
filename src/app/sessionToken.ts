/** Where the browser keeps the token of the session. */
export const TOKEN_KEY = 'auth_token'

export const bearer = (token: string) => `Bearer ${token}`
