import { Hono } from 'hono'
import type { Env } from '../http/context'
import { returnAddress, standInPage } from '../http/standInPage'
import { welcome } from '../world/newcomers'
import { createPerson, demoAccounts, type Person } from '../world/people'
import { planOf } from '../world/plans'
import type { World } from '../world/world'

/** Stands in for Google's page, which asks who is signing in. */
export const googlePage = new Hono<Env>()
  .get('/', (context) => {
    const { return_to = 'login', mobile_app = '' } = context.req.query()
    const choice = (text: string, who: string) => ({
      text,
      link: `/auth/google/as?${new URLSearchParams({ who, return_to, mobile_app })}`,
    })
    return context.html(
      standInPage('Choose an account', 'Google', [
        ...demoAccounts.map(({ id, name, email }) => choice(`${name} · ${email}`, String(id))),
        choice('A new account', 'new'),
        choice('Cancel', 'nobody'),
      ]),
    )
  })

  .get('/as', (context) => {
    const { world, sessions } = context.var
    const { who, return_to, mobile_app } = context.req.query()
    const isPhoneApp = mobile_app === 'true'
    const isNew = who === 'new'
    const person = isNew ? newcomer(world) : world.person(who)
    if (!person) return context.redirect(returnAddress(return_to, isPhoneApp, { google_error: 'cancelled' }))
    person.google_id ??= 100_000 + person.id
    const google_exchange = sessions.issueCode('google', person, isNew)
    return context.redirect(returnAddress(return_to, isPhoneApp, { google_exchange }))
  })

function newcomer(world: World): Person {
  const id = world.nextId()
  const email = `devika.${id}@orvixbot.example`
  const person = createPerson({ id, name: 'Devika Shah', email, password: '', plan: planOf(world, null) })
  world.people.push(person)
  welcome(world, id)
  return person
}
