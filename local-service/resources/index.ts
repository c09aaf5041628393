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

/**
 * Every function that a file exports is a remote method of its resource, under its own name. The resource's name is
 * that of its address in camel case: "enterprise-bot" is `enterpriseBot`.
 */
export const resources: Record<string, Record<string, RemoteMethod>> = {
  admin: { ...staffOnly(admin), stopImpersonating },
  bot,
  demateAccount,
  enterpriseBot,
  enterpriseTrade,
  liveTest,
  onboarding: Object.assign({}, onboarding, staffOnly(onboardingStaff)),
  system,
  trade,
  users,
}
