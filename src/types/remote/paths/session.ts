import type { ActionAnswer } from '../../api'
import type { AuthAnswer, DemoUsers, SessionUser } from '../../session'
import type { Data } from '../answers'

interface NewPassword {
  password: string
  password_confirmation: string
}

/** Requests to sign in, sign up and sign out. `website` is a field that people don't see, so only robots fill it in. */
export interface SessionPaths {
  'POST /login': (credentials: { email: string; password: string; website: string }) => AuthAnswer
  'POST /signup': (account: NewPassword & { name: string; email: string; website: string }) => AuthAnswer
  'POST /auth/google/exchange': (grant: { exchange_token?: string }) => AuthAnswer
  'POST /telegram/login/validate': (grant: { token: string }) => AuthAnswer
  /** Fetches an address that signs the same user in on another device. */
  'GET /telegram/login/token': () => { login_url?: string }
  'GET /user': () => Data<SessionUser>
  'POST /logout': () => ActionAnswer
  'GET /demo-users': (query: { secure?: '1' }) => Data<{ demoUsers?: DemoUsers }>
  'POST /password/email': (account: { email: string }) => ActionAnswer & Data<ActionAnswer>
  'POST /password/reset': (change: NewPassword & { token: string; email: string }) => ActionAnswer & Data<ActionAnswer>
}
