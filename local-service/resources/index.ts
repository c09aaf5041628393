import type { RemoteMethod } from '../http/context'
import * as admin from './admin'
import * as bot from './bot'
import * as demateAccount from './demateAccount'
import * as enterpriseBot from './enterpriseBot'
import * as enterpriseTrade from './enterpriseTrade'
import { stopImpersonating } from './impersonation'
import * as liveTest from './liveTest'
import * as onboarding from './onboarding'
import * as onboardingStaff from './onboardingStaff'
import { staffOnly } from './staffOnly'
import * as system from './system'
import * as trade from './trade'
import * as users from './users'

/** Every function that a file exports is a remote method of its resource, under its own name. */
export const resources: Record<string, Record<string, RemoteMethod>> = {
  admin: { ...staffOnly(admin), stopImpersonating },
  bot,
  demateAccount,
  'enterprise-bot': enterpriseBot,
  'enterprise-trade': enterpriseTrade,
  liveTest,
  onboarding: { ...onboarding, ...staffOnly(onboardingStaff) },
  system,
  trade,
  users,
}
