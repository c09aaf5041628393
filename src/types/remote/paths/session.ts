import type { ActionAnswer } from '../../api'
import type { AuthAnswer, DemoUsers, SessionUser } from '../../session'
import type { Data } from '../answers'

interface NewPassword {
  password: string
  password_confirmation: string
}

/** The ways in and out. A website is filled in by robots alone. */
export interface SessionPaths {
  'POST /login': (credentials: { email: string; password: string; website: string }) => AuthAnswer
  'POST /signup': (account: NewPassword & { name: string; email: string; website: string }) => AuthAnswer
  'POST /auth/google/exchange': (grant: { exchange_token?: string }) => AuthAnswer
  'POST /telegram/login/validate': (grant: { token: string }) => AuthAnswer
  /** An address that signs the same person in on another device. */
  'GET /telegram/login/token': () => { login_url?: string }
  'GET /user': () => Data<SessionUser>
  'POST /logout': () => ActionAnswer
  'GET /demo-users': (query: { secure?: '1' }) => Data<{ demoUsers?: DemoUsers }>
  'POST /password/email': (account: { email: string }) => ActionAnswer & Data<ActionAnswer>
  'POST /password/reset': (change: NewPassword & { token: string; email: string }) => ActionAnswer & Data<ActionAnswer>
}
