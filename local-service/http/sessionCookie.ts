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

/** Whether the browser says that a page of this origin has led here. */
function isFromOwnPage({ req }: Context<Env>): boolean {
  const referrer = req.header('referer') ?? ''
  return URL.canParse(referrer) && new URL(referrer).host === new URL(req.url).host
}

/**
 * Takes the session from its cookie, for addresses that the browser opens by itself from a page of the client. No other
 * route accepts the cookie, so that no other site can act with it.
 */
export const byCookie: MiddlewareHandler<Env> = async (context, next) => {
  const { session, sessions } = context.var
  const kept = isFromOwnPage(context) ? sessions.find(getCookie(context, NAME)) : null
  context.set('session', session ?? kept)
  await next()
}
