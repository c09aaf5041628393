import type { SessionUser } from '@/types/session'
import type { StoredSettings } from '@/types/profile'
import type { Plan } from './plans'

export interface Person extends SessionUser {
  id: number
  role: number
  password: string
  locked: boolean
  plan: Plan | null
  isEnterpriseAllotted: boolean
  /** The end of the waiting time before live trading, as epoch milliseconds. */
  coolingOffUntil: number | null
  settings: StoredSettings
  seenTours: Record<string, { status: string; at: string }>
  /** The way in which the person signs in. */
  channel: 'email' | 'telegram' | 'google'
  country: string
  is_beta: boolean
  last_login_at: string | null
  /** Whether staff have approved the account. */
  approval: 'approved' | 'pending' | 'rejected'
}

export const ROLE = { admin: 1, support: 2, operations: 3, developer: 4, user: 5 } as const

export const isStaff = (person: Person) => person.role !== ROLE.user

export interface DemoAccount {
  label: string
  id: number
  name: string
  email: string
  password: string
  role: number
  planId: number | null
}

/** Made-up accounts, which only open the local service. */
export const demoAccounts: readonly DemoAccount[] = [
  {
    label: 'Trader',
    id: 11,
    name: 'Meera Kulkarni',
    email: 'trader@orvixbot.example',
    password: 'trader-demo',
    role: ROLE.user,
    planId: 3,
  },
  {
    label: 'Administrator',
    id: 2,
    name: 'Arjun Menon',
    email: 'admin@orvixbot.example',
    password: 'admin-demo',
    role: ROLE.admin,
    planId: 4,
  },
  {
    label: 'New user',
    id: 12,
    name: 'Nikhil Rao',
    email: 'new@orvixbot.example',
    password: 'new-demo',
    role: ROLE.user,
    planId: null,
  },
  {
    label: 'Enterprise trader',
    id: 13,
    name: 'Farah Qureshi',
    email: 'enterprise@orvixbot.example',
    password: 'enterprise-demo',
    role: ROLE.user,
    planId: 4,
  },
  {
    label: 'New trader',
    id: 14,
    name: 'Divya Nair',
    email: 'starter@orvixbot.example',
    password: 'starter-demo',
    role: ROLE.user,
    planId: 3,
  },
]

/** The id of a demo account, by its label. */
export function accountId(label: string): number {
  const account = demoAccounts.find((one) => one.label === label)
  if (!account) throw new Error(`There is no demo account "${label}"`)
  return account.id
}

export const OTHER_NAMES = [
  'Kabir Anand',
  'Leela Thomas',
  'Rohan Desai',
  'Sara Fernandes',
  'Vikram Joshi',
  'Ananya Bose',
  'Imran Sheikh',
  'Tara Pillai',
]

/**
 * The settings of a new person. They are sent before anybody has saved any, so that a form that is reset shows them.
 */
const newSettings = (): StoredSettings => ({
  global: {
    language: 'en',
    timezone: 'Asia/Kolkata',
    currency: '₹',
    twoFactorAuth: false,
    notification: { telegram: true },
    trade: { safeTargetLimit: 15_000 },
  },
  view: { dashboard: { NIFTY: true, BANKNIFTY: true, SENSEX: false } },
})

export function createPerson(
  given: Pick<Person, 'id' | 'name' | 'email' | 'password' | 'plan'> & Partial<Person>,
): Person {
  return {
    role: ROLE.user,
    email_verified_at: '2026-01-05T04:30:00.000Z',
    created_at: '2026-01-05T04:30:00.000Z',
    status: 'active',
    locked: false,
    telegram_id: null,
    google_id: null,
    isEnterpriseAllotted: false,
    coolingOffUntil: null,
    settings: newSettings(),
    seenTours: {},
    channel: 'email',
    country: 'India',
    is_beta: false,
    last_login_at: null,
    approval: 'approved',
    ...given,
  }
}

/** The person's record as it travels, without the password and other members that only the world needs. */
export function toSessionUser(person: Person): SessionUser {
  const { id, name, email, email_verified_at, created_at, role, status, locked, telegram_id, google_id } = person
  const { country } = person
  return { id, name, email, email_verified_at, created_at, role, status, locked, telegram_id, google_id, country }
}

/** Whether live trading is open to the person at `now`, and from when on it will be. */
export function liveTerms({ plan, coolingOffUntil }: Person, now: number) {
  const isLiveTradingCoolingOff = Boolean(plan?.isLiveAllowed && coolingOffUntil && coolingOffUntil > now)
  return {
    isLiveAllowed: Boolean(plan?.isLiveAllowed) && !isLiveTradingCoolingOff,
    isLiveTradingCoolingOff,
    liveTradingAvailableAt: isLiveTradingCoolingOff && coolingOffUntil ? new Date(coolingOffUntil).toISOString() : null,
  }
}
