import { Hono, type Context } from 'hono'
import type { LinkPaths } from '@/types/remote/paths/account'
import type { Call, Env } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { standInPage } from '../http/standInPage'

const LINKED_ACCOUNTS = '/profile?tab=connections'

/** The browser opens this address without a bearer token: a code that works once names the user. */
const linkAddress = ({ sessions, user, origin }: Call, company: 'google' | 'telegram') => ({
  url: `${origin}/auth/${company}/link?code=${sessions.issueCode(company + '-link', user)}`,
})

export const linkPaths: ServesPaths<keyof LinkPaths> = {
  'GET /auth/google/link-url': (call) => linkAddress(call, 'google'),
  'GET /telegram/link-url': (call) => linkAddress(call, 'telegram'),
}

const expired = () => standInPage('This link has expired', 'a sign-in', [{ text: 'Back', link: LINKED_ACCOUNTS }])
const answerTo = (context: Context<Env>) => `?code=${encodeURIComponent(context.req.query('code') ?? '')}`

export const linkPages = new Hono<Env>()
  .get('/google/link', (context) =>
    context.html(
      standInPage('Link your Google account?', 'Google', [
        { text: 'Link', link: `/auth/google/linked${answerTo(context)}` },
        { text: 'Cancel', link: LINKED_ACCOUNTS },
      ]),
    ),
  )

  .get('/google/linked', (context) => {
    const issued = context.var.sessions.redeem('google-link', context.req.query('code') ?? null)
    if (!issued) return context.html(expired())
    issued.person.google_id = 100_000 + issued.person.id
    return context.redirect(LINKED_ACCOUNTS)
  })

  .get('/telegram/link', (context) =>
    context.html(
      standInPage('Orvix Bot', 'Telegram', [{ text: 'Start', link: `/auth/telegram/linked${answerTo(context)}` }]),
    ),
  )

  .get('/telegram/linked', (context) => {
    const issued = context.var.sessions.redeem('telegram-link', context.req.query('code') ?? null)
    if (!issued) return context.html(expired())
    issued.person.telegram_id = 700_000_000 + issued.person.id
    return context.html(standInPage('This chat is linked to your account', 'Telegram', []))
  })
