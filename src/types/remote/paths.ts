import type { DevicePaths, LinkPaths } from './paths/account'
import type { AnalysisPaths } from './paths/analyses'
import type { AdminAiChatPaths, UserAiChatPaths } from './paths/assistants'
import type { BacktestPaths } from './paths/backtests'
import type { BrokerAnalyticsPaths } from './paths/brokers'
import type { CampaignPaths } from './paths/campaigns'
import type { ContentPaths } from './paths/content'
import type { DocumentPaths } from './paths/documents'
import type { PlatformFilePaths } from './paths/files'
import type { AdminInvestmentPaths, InvestmentPaths } from './paths/investments'
import type { ApiLogPaths, RawLogPaths } from './paths/logs'
import type { MachineConnectionPaths } from './paths/machines'
import type { MailPaths } from './paths/mail'
import type { AdminNotificationPaths, NotificationPaths } from './paths/notifications'
import type { MarketFeedPaths, SchedulePaths, SupervisorPaths } from './paths/operations'
import type { UpiReturnPaths } from './paths/payments'
import type { PlaygroundPaths } from './paths/playgrounds'
import type { ReportPaths } from './paths/reports'
import type { SessionPaths } from './paths/session'
import type { ServiceStatusPaths } from './paths/status'
import type { AdminSupportPaths, SupportPaths } from './paths/support'
import type { TelemetryPaths } from './paths/telemetry'
import type { VisitPaths } from './paths/visits'

/**
 * Every request that is made by its verb and its path below "/api/v1". A request is written as a function. Its
 * parameter is what is sent: for GET and DELETE in the address, for other verbs as the body. It returns the body of the
 * answer.
 */
export interface Paths
  extends
    AdminAiChatPaths,
    AdminInvestmentPaths,
    AdminNotificationPaths,
    AdminSupportPaths,
    AnalysisPaths,
    ApiLogPaths,
    BacktestPaths,
    BrokerAnalyticsPaths,
    CampaignPaths,
    ContentPaths,
    DevicePaths,
    DocumentPaths,
    InvestmentPaths,
    LinkPaths,
    MachineConnectionPaths,
    MailPaths,
    MarketFeedPaths,
    NotificationPaths,
    PlatformFilePaths,
    PlaygroundPaths,
    RawLogPaths,
    ReportPaths,
    SchedulePaths,
    ServiceStatusPaths,
    SessionPaths,
    SupervisorPaths,
    SupportPaths,
    TelemetryPaths,
    UpiReturnPaths,
    UserAiChatPaths,
    VisitPaths {}

export type Path = keyof Paths
type Run<P extends Path> = Paths[P] extends (...sent: infer Sent) => infer Answer
  ? { sent: Sent; answer: Answer }
  : never

/** The parameter of a request, if it has one. It is optional where a request can do without it. */
export type SentTo<P extends Path> = Run<P>['sent']
export type AnswerAt<P extends Path> = Run<P>['answer']

/** The names of the variable parts of a path: "id" in "GET /backtests/:id". */
export type PlacesIn<P extends string> = P extends `${string}/:${infer Name}/${infer Rest}`
  ? Name | PlacesIn<`/${Rest}`>
  : P extends `${string}/:${infer Name}`
    ? Name
    : never
