import type { MarketKey } from '@/types/market'
import type { BlogPost } from '@/types/blog'
import type { BotModification } from '@/types/bot'
import type { FeatureRequest } from '@/types/featureRequest'
import type { Notification } from '@/types/notification'
import type { SupportConversation, SupportMessage } from '@/types/support'
import type { OrderedAnalysis } from './analyses'
import type { Backtest } from './backtests'
import { newBilling } from './billing/billing'
import { addPaidPlans } from './billing/history'
import { confirmAwaited } from './billing/payments'
import { tellDailyReport } from './botNotices'
import { usualDiscounts } from './billing/discountCodes'
import { usualProviders } from './billing/providers'
import type { BotRecord } from './bots'
import type { BrokerAccount } from './brokerAccounts'
import { dayNumber, sessionEnd, sessionStart } from './calendar'
import { createCrowd, isOfCrowd } from './crowd'
import { addCrowdTrading } from './crowdTrading'
import { usualPosts } from './blogPosts'
import { usualCampaigns, type CampaignRecord } from './campaigns'
import { usualDocuments } from './documents'
import { usualEnvironment } from './environment'
import { usualFlags } from './featureFlags'
import type { AskedRuns } from './schedule'
import { usualRequests } from './featureRequests'
import type { KeptErrorReport } from './frontendErrors'
import type { SentMail } from './mails'
import { createMarketClock, type MarketClock } from './marketClock'
import { usualSteps, type StepMark } from './onboarding'
import { newInvestments } from './investments/records'
import { newOperations, type Operations } from './operations/operations'
import { newLogScan, type LogScan } from './logs/scan'
import type { OrderManagerRecord } from './orderManagers'
import type { Person } from './people'
import { usualFiles, type KeptFile } from './platformFiles'
import { usualPlans } from './plans'
import { newPlaygrounds } from './playgrounds'
import type { Position } from './positions'
import { createPrices, type Prices } from './prices'
import { addCrowdTalks } from './supportCrowd'
import type { PublishedNotice } from './publishedNotices'
import { leaveSafeMode, runBots } from './trading'
import type { TraderManagerRecord } from './traderManagers'
import type { Upload } from './uploads'
import type { AiMessage } from './userAiChat'
import type { SentActivity } from './visits/visits'

export interface WorldSettings {
  seed: number
  now: () => number
}

export interface WorldEvent {
  channel: string
  event: string
  /** Made only when somebody listens. */
  payload: () => unknown
}

export type OwnNotification = Notification & { userId: number }
export type Conversation = SupportConversation & { userId: number; messages: SupportMessage[] }

const STEP = 5_000

/** Everything that is made up, in one place. Answers are told from it and never kept beside it. */
export class World {
  readonly seed: number
  readonly now: () => number
  readonly clock: MarketClock
  readonly prices: Prices
  /** Those who have a part in what happens. */
  readonly people: Person[] = []
  /** What can be bought, and what could be before. */
  readonly plans = usualPlans()
  readonly discounts = usualDiscounts()
  /** Those of the many who have got a closer look, by user id. */
  readonly known = new Set<number>()
  readonly bots: BotRecord[] = []
  readonly positions = new Map<number, Position>()
  readonly backtests: Backtest[] = []
  /** Where a bot is traded by hand, by its id; unless told, everywhere. */
  readonly manualMarkets = new Map<number, MarketKey[]>()
  readonly brokerAccounts: BrokerAccount[] = []
  readonly orderManagers: OrderManagerRecord[] = []
  readonly traderManagers: TraderManagerRecord[] = []
  /** What staff have added to a user's main wallet, in rupees, by user id. */
  readonly walletCredits = new Map<number, number>()
  /** Brokers at which a user has an account, as told in the survey, by user id. */
  readonly surveyAnswers = new Map<number, Set<string>>()
  /** What clients have told of their use. */
  readonly sentActivities: SentActivity[] = []
  /** Latest first. */
  readonly botChanges: BotModification[] = []
  readonly notifications: OwnNotification[] = []
  /** What staff have told many at once. */
  readonly publishedNotices: PublishedNotice[] = []
  /** Latest first. */
  readonly sentMails: SentMail[] = []
  readonly conversations: Conversation[] = []
  /** What users have attached to their messages. */
  readonly uploads: Upload[] = []
  /** What users and the assistant have said, oldest first. */
  readonly aiMessages: AiMessage[] = []
  /** The steps that everybody goes through, as staff set them up. */
  readonly stepDefinitions = usualSteps()
  readonly providers = usualProviders()
  /** What was last said of a user's steps, by user id and step key. */
  readonly steps = new Map<number, Map<string, StepMark>>()
  readonly billing = newBilling()
  readonly investments = newInvestments()
  readonly frontendErrors: KeptErrorReport[] = []
  /** The lines of the server's settings file. */
  readonly environment = usualEnvironment()
  readonly askedRuns: AskedRuns = []
  readonly featureFlags = usualFlags()
  /** Those that somebody asked for, oldest first. */
  readonly analyses: OrderedAnalysis[] = []
  readonly playgrounds = newPlaygrounds()
  /** How many lines of a log file are gone, by its id. */
  readonly clearedLines = new Map<number, number>()
  readonly logScan: LogScan
  /** What staff have uploaded, latest first. */
  readonly platformFiles: KeptFile[]
  readonly operations: Operations
  readonly documents: ReturnType<typeof usualDocuments>
  readonly featureRequests: FeatureRequest[]
  readonly blogPosts: BlogPost[]
  readonly campaigns: CampaignRecord[]
  readonly markets = new Set<MarketKey>(['nifty_50', 'bank_nifty', 'sensex', 'nifty_fin_service', 'nifty_mid_select'])
  /** Whether one open page listens to all of these channels. The service, which holds the connections, sets it. */
  isHeardTogether: (channels: string[]) => boolean = () => false
  private readonly listeners = new Set<(event: WorldEvent) => void>()
  private due: { at: number; happen: () => void }[] = []
  private reached: number
  private lastId = 1_000
  private many?: Person[]

  constructor({ seed, now }: WorldSettings) {
    this.seed = seed
    this.now = now
    this.clock = createMarketClock(now)
    this.operations = newOperations(now())
    this.logScan = newLogScan(now())
    this.platformFiles = usualFiles(now())
    this.documents = usualDocuments(now())
    this.featureRequests = usualRequests(now())
    this.blogPosts = usualPosts(now())
    this.campaigns = usualCampaigns(now())
    this.prices = createPrices(seed)
    this.reached = this.time()
  }

  /** Market time now, in whole seconds. */
  time = () => this.clock.now()
  nextId = () => ++this.lastId

  person = (id: unknown) =>
    (isOfCrowd(Number(id)) ? this.crowd() : this.people).find((person) => person.id === Number(id))
  botsOf = (userId: number) => this.bots.filter((bot) => bot.userId === userId)
  brokerAccountsOf = (userId: number) => this.brokerAccounts.filter((account) => account.userId === userId)
  /** Without the one that stands in for them. */
  accountsAtBrokersOf = (userId: number) => this.brokerAccountsOf(userId).filter(({ isMock }) => !isMock)
  /** Asked for each of hundreds of users at once, so that nothing is copied first. */
  positionsOf = (userId: number) => {
    const own: Position[] = []
    for (const position of this.positions.values()) if (position.bot.userId === userId) own.push(position)
    return own
  }
  positionsOfBot = (bot: BotRecord) => [...this.positions.values()].filter((position) => position.bot === bot)

  /** The many others who have an account. They are made when somebody first asks for them. */
  crowd = (): Person[] => {
    if (!this.many) {
      this.many = createCrowd(this)
      addCrowdTrading(this, this.many)
      addPaidPlans(this, this.many)
      addCrowdTalks(this, this.many)
    }
    return this.many
  }

  /** Has something happen so many milliseconds from now. */
  later(delay: number, happen: () => void): void {
    this.due.push({ at: this.now() + delay, happen })
  }

  private runDue(): void {
    const now = this.now()
    const isDue = ({ at }: { at: number }) => at <= now
    const due = this.due.filter(isDue)
    this.due = this.due.filter((event) => !isDue(event))
    for (const { happen } of due) happen()
  }

  /** Lets the bots trade up to now. The steps lie on a fixed grid, so it does not matter how often this is called. */
  advance(): void {
    confirmAwaited(this)
    this.runDue()
    const now = this.time()
    if (dayNumber(now) !== dayNumber(this.reached)) {
      this.runUntil(sessionEnd(dayNumber(this.reached)))
      for (const { id } of this.people) tellDailyReport(this, id, dayNumber(this.reached))
      this.reached = sessionStart(dayNumber(now))
      for (const bot of this.bots) if (bot.safeModeConversionType?.startsWith('safeMode')) leaveSafeMode(bot)
    }
    this.runUntil(now)
  }

  private runUntil(end: number): void {
    for (let at = (Math.floor(this.reached / STEP) + 1) * STEP; at <= end; at += STEP) {
      this.reached = at
      runBots(this, at)
    }
  }

  listen(listener: (event: WorldEvent) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  tell(channel: string, event: string, payload: () => unknown): void {
    for (const listener of this.listeners) listener({ channel, event, payload })
  }
}
