import type { Resource } from '@/types/remote/contract'
import type { Serves } from '../http/serves'
import { admin } from './admin'
import { bot } from './bot'
import { broker } from './broker'
import { command } from './command'
import { demateAccount } from './demateAccount'
import { enterpriseBot } from './enterpriseBot'
import { enterpriseTrade } from './enterpriseTrade'
import { liveTest } from './liveTest'
import { liveTrading } from './liveTrading'
import { machine } from './machine'
import { onboarding } from './onboarding'
import { orderManager } from './orderManager'
import { system } from './system'
import { trade } from './trade'
import { traderManager } from './traderManager'
import { troubleshoot } from './troubleshoot'
import { users } from './users'

export const resources: { [R in Resource]: Serves<R> } = {
  admin,
  'admin/troubleshoot': troubleshoot,
  bot,
  broker,
  command,
  demateAccount,
  'enterprise-bot': enterpriseBot,
  'enterprise-trade': enterpriseTrade,
  liveTest,
  liveTrading,
  machine,
  onboarding,
  orderManager,
  system,
  trade,
  traderManager,
  users,
}
