import type { AuthAnswer } from '@/types/session'
import type { SessionPaths } from '@/types/remote/paths/session'
import type { ServesPaths } from '../http/pathRoutes'
import { check, Refusal } from '../http/refusal'
import type { Session } from '../http/sessions'
import { welcome } from '../world/newcomers'
import { createPerson, demoAccounts, toSessionUser } from '../world/people'
import { planOf } from '../world/plans'
import type { World } from '../world/world'

const answer = ({ token, person }: Session): AuthAnswer => ({ token, user: toSessionUser(person) })

const byEmail = (world: World, email: string | null) =>
  world.people.find((person) => person.email === email?.toLowerCase())

export const sessionPaths: ServesPaths<keyof SessionPaths> = {
  'POST /login': {
    open({ world, sessions, args }) {
      const person = byEmail(world, args.text('email'))
      // People of the world without a password can't sign in.
      if (!person?.password || person.password !== args.fields.password || person.locked)
        throw new Refusal(422, { message: 'Invalid credentials', errors: { email: ['Invalid credentials'] } })
      return answer(sessions.start(person))
    },
  },
  'POST /signup': {
    open({ world, sessions, args }) {
      const email = args.text('email')?.toLowerCase() ?? ''
      const name = args.text('name') ?? ''
      const password = checkedPassword(args.fields, {
        name: !name && 'The name is required.',
        email:
          (!/^\S+@\S+\.\S+$/.test(email) && 'Enter a valid email address.') ||
          (byEmail(world, email) !== undefined && 'This email has an account already.'),
      })
      const person = createPerson({
        id: world.nextId(),
        name,
        email,
        password,
        created_at: isoNow(world),
        plan: planOf(world, null),
      })
      world.people.push(person)
      welcome(world, person.id)
      return answer(sessions.start(person))
    },
  },
  'POST /auth/google/exchange': {
    open({ sessions, args }) {
      const issued = sessions.redeem('google', args.text('exchange_token'))
      if (!issued) throw new Refusal(422, { message: 'This sign-in has expired. Please try again.' })
      return { ...answer(sessions.start(issued.person)), is_new_user: issued.isNew }
    },
  },
  'POST /telegram/login/validate': {
    open({ sessions, args }) {
      const issued = sessions.redeem('telegram', args.text('token'))
      if (!issued) throw new Refusal(422, { message: 'This sign-in link has expired.' })
      return answer(sessions.start(issued.person))
    },
  },
  /**
   * The local service sends no mail: it prints the link to its own output. The answer is the same whether there is such
   * an account or not.
   */
  'POST /password/email': {
    open({ world, sessions, args, origin }) {
      const person = byEmail(world, args.text('email'))
      if (person) {
        const query = new URLSearchParams({ token: sessions.issueCode('reset', person), email: person.email })
        console.info(`Reset link: ${origin}/reset-password?${query}`)
      }
      return { message: 'If this address has an account, a reset link is on its way.' }
    },
  },
  'POST /password/reset': {
    open({ sessions, args }) {
      const password = checkedPassword(args.fields)
      const issued = sessions.redeem('reset', args.text('token'), args.text('email')?.toLowerCase() ?? '')
      if (!issued) throw new Refusal(422, { message: 'This reset link is invalid or has expired.' })
      issued.person.password = password
      sessions.revokeAll(issued.person.id)
      return { message: 'Your password has been changed.' }
    },
  },
  'GET /demo-users': {
    open: () => ({
      data: {
        demoUsers: Object.fromEntries(demoAccounts.map(({ label, email, password }) => [label, { email, password }])),
      },
    }),
  },
  'GET /user': ({ user }) => ({ data: toSessionUser(user) }),
  'GET /telegram/login/token': ({ sessions, user, origin }) => ({
    login_url: `${origin}/login?telegram_token=${sessions.issueCode('telegram', user)}`,
  }),
  'POST /logout': ({ sessions, session }) => {
    sessions.revoke(session.token)
    return { success: true }
  },
}

const isoNow = (world: World) => new Date(world.now()).toISOString()

/** Reads the new password, and refuses the request if the password or any other field has a problem. */
export function checkedPassword(fields: Record<string, unknown>, others: Record<string, string | false> = {}): string {
  const password = typeof fields.password === 'string' ? fields.password : ''
  check({
    ...others,
    password: password.length < 8 && 'The password needs at least 8 characters.',
    password_confirmation: password !== fields.password_confirmation && 'The passwords do not match.',
  })
  return password
}
