import { Hono } from 'hono'
import { html } from 'hono/html'
import type { Env } from '../http/context'
import { createPerson, demoAccounts } from '../world/people'

const APP_SCHEME = 'orvixbot://app'

/** Where the browser goes back to: a path of this client, or the phone app. Never another site. */
export function returnAddress(
  returnTo: string | undefined,
  isPhoneApp: boolean,
  result: Record<string, string>,
): string {
  const isPath = /^\/?[\w-]+(\/[\w-]+)*$/.test(returnTo ?? '')
  const path = isPath ? `/${returnTo?.replace(/^\//, '')}` : '/login'
  return `${isPhoneApp ? APP_SCHEME : ''}${path}?${new URLSearchParams(result)}`
}

/** Stands in for the page on which Google asks who you are. */
export const googlePage = new Hono<Env>()
  .get('/', (context) => {
    const { return_to = 'login', mobile_app = '' } = context.req.query()
    const link = (who: string) => `/auth/google/as?${new URLSearchParams({ who, return_to, mobile_app })}`
    const choices = demoAccounts.map(({ id, name, email }) => ({ who: String(id), text: `${name} · ${email}` }))
    return context.html(html`
      <!doctype html>
      <html lang="en">
        <head>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>Choose an account</title>
          <style>
            :root {
              color-scheme: light dark;
            }
            body {
              font:
                16px/1.5 system-ui,
                sans-serif;
              max-width: 26rem;
              margin: 15vh auto;
              padding: 0 1rem;
            }
            a {
              display: block;
              padding: 0.75rem 0;
              border-top: 1px solid #8884;
              color: inherit;
            }
          </style>
        </head>
        <body>
          <main>
            <h1>Choose an account</h1>
            <p>This page of the local service stands in for Google.</p>
            ${choices.map(
              ({ who, text }) => html`
                <a href="${link(who)}">${text}</a>
              `,
            )}
            <a href="${link('new')}">A new account</a>
            <a href="${link('nobody')}">Cancel</a>
          </main>
        </body>
      </html>
    `)
  })

  .get('/as', (context) => {
    const { world, sessions } = context.var
    const { who, return_to, mobile_app } = context.req.query()
    const isPhoneApp = mobile_app === 'true'
    const isNew = who === 'new'
    const person = isNew ? newcomer(world.nextId()) : world.person(who)
    if (!person) return context.redirect(returnAddress(return_to, isPhoneApp, { google_error: 'cancelled' }))
    if (isNew) world.people.push(person)
    person.google_id ??= 100_000 + person.id
    const google_exchange = sessions.issueCode('google', person, isNew)
    return context.redirect(returnAddress(return_to, isPhoneApp, { google_exchange }))
  })

const newcomer = (id: number) =>
  createPerson({ id, name: 'Devika Shah', email: `devika.${id}@orvixbot.example`, password: '' })
