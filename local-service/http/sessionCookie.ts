import type { Context, MiddlewareHandler } from 'hono'
import { getCookie, setCookie } from 'hono/cookie'
import type { Env } from './context'
import type { Session } from './sessions'

const NAME = 'orvix_session'

/** Leaves the session with the browser as well: an address that it opens by itself carries no token. */
export function keepCookie(context: Context<Env>, { token }: Session): void {
  if (getCookie(context, NAME) !== token)
    setCookie(context, NAME, token, { path: '/api/v1', httpOnly: true, sameSite: 'Lax' })
}

/** Before what a browser opens by itself. Nothing else takes the cookie, so that no other site can act with it. */
export const byCookie: MiddlewareHandler<Env> = async (context, next) => {
  const { session, sessions } = context.var
  context.set('session', session ?? sessions.find(getCookie(context, NAME)))
  await next()
}
