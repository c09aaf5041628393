import type { Context, MiddlewareHandler } from 'hono'
import { getCookie, setCookie } from 'hono/cookie'
import type { Env } from './context'
import type { Session } from './sessions'

const NAME = 'orvix_session'

/** Also keeps the session in a cookie, since addresses that the browser opens by itself carry no token. */
export function keepCookie(context: Context<Env>, { token }: Session): void {
  if (getCookie(context, NAME) !== token)
    setCookie(context, NAME, token, { path: '/api/v1', httpOnly: true, sameSite: 'Lax' })
}

/**
 * Takes the session from its cookie, for addresses that the browser opens by itself. No other route accepts the cookie,
 * so that no other site can act with it.
 */
export const byCookie: MiddlewareHandler<Env> = async (context, next) => {
  const { session, sessions } = context.var
  context.set('session', session ?? sessions.find(getCookie(context, NAME)))
  await next()
}
