import { Hono } from 'hono'
import type { AuthAnswer } from '@/types/session'
import { callOf, type Env } from '../http/context'
import { check, Refusal } from '../http/refusal'
import type { Session } from '../http/sessions'
import { openPaperAccount } from '../world/brokerAccounts'
import { createPerson, demoAccounts, toSessionUser } from '../world/people'
import { planOf } from '../world/plans'
import type { World } from '../world/world'

const answer = ({ token, person }: Session): AuthAnswer => ({ token, user: toSessionUser(person) })

const byEmail = (world: World, email: string | null) =>
  world.people.find((person) => person.email === email?.toLowerCase())

export const sessionRoutes = new Hono<Env>()
  .post('/login', (context) => {
    const { world, sessions, args } = context.var
    const person = byEmail(world, args.text('email'))
    // People of the world without a password can't sign in.
    if (!person?.password || person.password !== args.fields.password || person.locked)
      throw new Refusal(422, { message: 'Invalid credentials', errors: { email: ['Invalid credentials'] } })
    return context.json(answer(sessions.start(person)))
  })

  .post('/signup', (context) => {
    const { world, sessions, args } = context.var
    const email = args.text('email')?.toLowerCase() ?? ''
    const name = args.text('name') ?? ''
    const password = checkedPassword(args.fields, {
      name: !name && 'The name is required.',
      email:
        (!/^\S+@\S+\.\S+$/.test(email) && 'Enter a valid email address.') ||
        (byEmail(world, email) !== undefined && 'This email has an account already.'),
    })
    const person = createPerson({
      ...{ id: world.nextId(), name, email, password, created_at: isoNow(world) },
      plan: planOf(world, null),
    })
    world.people.push(person)
    openPaperAccount(world, person.id)
    return context.json(answer(sessions.start(person)))
  })

  .get('/user', (context) => context.json({ data: toSessionUser(callOf(context).user) }))

  .post('/logout', (context) => {
    const { sessions, session } = callOf(context)
    sessions.revoke(session.token)
    return context.json({ success: true })
  })

  .get('/demo-users', (context) => {
    const demoUsers = Object.fromEntries(demoAccounts.map(({ label, email, password }) => [label, { email, password }]))
    return context.json({ data: { demoUsers } })
  })

  .post('/auth/google/exchange', (context) => {
    const { sessions, args } = context.var
    const issued = sessions.redeem('google', args.text('exchange_token'))
    if (!issued) throw new Refusal(422, { message: 'This sign-in has expired. Please try again.' })
    return context.json({ ...answer(sessions.start(issued.person)), is_new_user: issued.isNew })
  })

  /** A link that signs the same person in on another device. */
  .get('/telegram/login/token', (context) => {
    const { sessions, user } = callOf(context)
    const { origin } = new URL(context.req.url)
    return context.json({ login_url: `${origin}/login?telegram_token=${sessions.issueCode('telegram', user)}` })
  })

  .post('/telegram/login/validate', (context) => {
    const { sessions, args } = context.var
    const issued = sessions.redeem('telegram', args.text('token'))
    if (!issued) throw new Refusal(422, { message: 'This sign-in link has expired.' })
    return context.json(answer(sessions.start(issued.person)))
  })

  /** There is no mail here: the link is printed where the service runs. The answer tells nobody who has an account. */
  .post('/password/email', (context) => {
    const { world, sessions, args } = context.var
    const person = byEmail(world, args.text('email'))
    if (person) {
      const query = new URLSearchParams({ token: sessions.issueCode('reset', person), email: person.email })
      console.info(`Reset link: ${new URL(context.req.url).origin}/reset-password?${query}`)
    }
    return context.json({ message: 'If this address has an account, a reset link is on its way.' })
  })

  .post('/password/reset', (context) => {
    const { sessions, args } = context.var
    const password = checkedPassword(args.fields)
    const issued = sessions.redeem('reset', args.text('token'), args.text('email')?.toLowerCase() ?? '')
    if (!issued) throw new Refusal(422, { message: 'This reset link is invalid or has expired.' })
    issued.person.password = password
    sessions.revokeAll(issued.person.id)
    return context.json({ message: 'Your password has been changed.' })
  })

const isoNow = (world: World) => new Date(world.now()).toISOString()

/** The new password of the request, once it and the other fields are in order. */
export function checkedPassword(fields: Record<string, unknown>, others: Record<string, string | false> = {}): string {
  const password = typeof fields.password === 'string' ? fields.password : ''
  check({
    ...others,
    password: password.length < 8 && 'The password needs at least 8 characters.',
    password_confirmation: password !== fields.password_confirmation && 'The passwords do not match.',
  })
  return password
}
