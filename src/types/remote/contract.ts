import type { AdminMethods } from './admin'
import type { AdminBotMethods } from './admin/bots'
import type { AdminDerivativeMethods } from './admin/derivatives'
import type { AdminEnvironmentMethods } from './admin/environment'
import type { AdminLogFileMethods } from './admin/logFiles'
import type { AdminLogMethods } from './admin/logs'
import type { AdminDiscountCodeMethods } from './admin/discountCodes'
import type { AdminPlanMethods } from './admin/plans'
import type { AdminRevenueMethods } from './admin/revenue'
import type { AdminPlatformMethods } from './admin/platform'
import type { AdminMachineMethods } from './admin/machines'
import type { AdminQueueMethods } from './admin/queues'
import type { AdminReportMethods } from './admin/reports'
import type { AdminStaffMethods } from './admin/staff'
import type { AdminStrategyMethods } from './admin/strategies'
import type { AdminProviderMethods } from './admin/providers'
import type { AdminUsageMethods } from './admin/usage'
import type { TroubleshootMethods } from './admin/troubleshoot'
import type { AdminUserMethods } from './admin/users'
import type { AdminUserViewMethods } from './admin/userView'
import type { BillingMethods } from './billing'
import type { BotMethods } from './bot'
import type { BrokerMethods } from './broker'
import type { CommandMethods } from './command'
import type { DemateAccountMethods } from './demateAccount'
import type { EnterpriseBotMethods } from './enterpriseBot'
import type { EnterpriseTradeMethods } from './enterpriseTrade'
import type { LiveTestMethods } from './liveTest'
import type { LiveTradingMethods } from './liveTrading'
import type { MachineMethods } from './machine'
import type { MarketMethods } from './markets'
import type { OnboardingMethods } from './onboarding'
import type { OrderManagerMethods } from './orderManager'
import type { PaymentMethods } from './payments'
import type { ProfileMethods } from './profile'
import type { SystemMethods } from './system'
import type { TradeMethods } from './trade'
import type { TraderManagerMethods } from './traderManager'
import type { UsersMethods } from './users'
import type { WalletMethods } from './wallet'

/**
 * Every method of the service, by the resource that answers it. A method is written as a function. Its first parameter
 * is the body that is sent beside `method` (with `data` where the service expects nested arguments), its second the
 * query in the address. It returns the body of the answer.
 */
export interface Contract {
  admin: AdminBotMethods &
    AdminDerivativeMethods &
    AdminEnvironmentMethods &
    AdminLogFileMethods &
    AdminLogMethods &
    AdminDiscountCodeMethods &
    AdminMachineMethods &
    AdminMethods &
    AdminPlanMethods &
    AdminPlatformMethods &
    AdminProviderMethods &
    AdminQueueMethods &
    AdminReportMethods &
    AdminRevenueMethods &
    AdminStaffMethods &
    AdminStrategyMethods &
    AdminUsageMethods &
    AdminUserMethods &
    AdminUserViewMethods
  'admin/troubleshoot': TroubleshootMethods
  bot: BotMethods
  broker: BrokerMethods
  command: CommandMethods
  demateAccount: DemateAccountMethods
  'enterprise-bot': EnterpriseBotMethods
  'enterprise-trade': EnterpriseTradeMethods
  liveTest: LiveTestMethods
  liveTrading: LiveTradingMethods
  machine: MachineMethods
  onboarding: OnboardingMethods
  orderManager: OrderManagerMethods
  system: SystemMethods
  trade: TradeMethods
  traderManager: TraderManagerMethods
  users: UsersMethods & BillingMethods & MarketMethods & PaymentMethods & ProfileMethods & WalletMethods
}

export type Resource = keyof Contract
export type MethodOf<R extends Resource> = keyof Contract[R] & string
/** The name of any method, whatever its resource. */
export type Method = { [R in Resource]: MethodOf<R> }[Resource]

type Run<R extends Resource, M extends MethodOf<R>> = Contract[R][M] extends (...args: infer Sent) => infer Answer
  ? { sent: Sent; answer: Answer }
  : never

/**
 * The parameters of a method: its body and its query, if it has any. The body is optional where a method can do without
 * it.
 */
export type SentOf<R extends Resource, M extends MethodOf<R>> = Run<R, M>['sent']
export type BodyOf<R extends Resource, M extends MethodOf<R>> = NonNullable<SentOf<R, M>[0]>
export type QueryOf<R extends Resource, M extends MethodOf<R>> = SentOf<R, M>[1]
export type AnswerOf<R extends Resource, M extends MethodOf<R>> = Run<R, M>['answer']
