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
import { pricesFor, type Prices } from './prices'
import { addCrowdTalks } from './supportCrowd'
import type { PublishedNotice } from './publishedNotices'
import { STEP } from './tradePlans'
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
  /** Makes the event's data. Called only if somebody listens. */
  payload: () => unknown
}

export type OwnNotification = Notification & { userId: number }
export type Conversation = SupportConversation & { userId: number; messages: SupportMessage[] }

/** The made-up world. All answers are worked out from it, and nothing is kept beside it. */
export class World {
  readonly seed: number
  readonly now: () => number
  readonly clock: MarketClock
  readonly prices: Prices
  /** People with a part of their own. The many others are in `crowd`. */
  readonly people: Person[] = []
  /** Plans on sale and former ones. */
  readonly plans = usualPlans()
  readonly discounts = usualDiscounts()
  /** Ids of those in the crowd who have got a broker account since staff looked at them. */
  readonly known = new Set<number>()
  readonly bots: BotRecord[] = []
  readonly positions = new Map<number, Position>()
  readonly backtests: Backtest[] = []
  /** The markets on which a bot may be traded by hand, by the bot's id. Without an entry it may on all. */
  readonly manualMarkets = new Map<number, MarketKey[]>()
  readonly brokerAccounts: BrokerAccount[] = []
  readonly orderManagers: OrderManagerRecord[] = []
  readonly traderManagers: TraderManagerRecord[] = []
  /** Credits by the staff to users' main wallets, in rupees, by user id. */
  readonly walletCredits = new Map<number, number>()
  /** The brokers that users have named in the survey, by user id. */
  readonly surveyAnswers = new Map<number, Set<string>>()
  /** Page views and clicks that clients have reported. */
  readonly sentActivities: SentActivity[] = []
  /** Changes of bots' settings, latest first. */
  readonly botChanges: BotModification[] = []
  readonly notifications: OwnNotification[] = []
  /** Notices that staff have published to many users. */
  readonly publishedNotices: PublishedNotice[] = []
  /** Mails that staff have sent, latest first. */
  readonly sentMails: SentMail[] = []
  readonly conversations: Conversation[] = []
  /** Files attached to messages. */
  readonly uploads: Upload[] = []
  /** Questions to the assistant and its answers, oldest first. */
  readonly aiMessages: AiMessage[] = []
  /** The steps of the onboarding, as staff have set them up. */
  readonly stepDefinitions = usualSteps()
  readonly providers = usualProviders()
  /** Statuses that users or staff have given to steps, by user id and step key. */
  readonly steps = new Map<number, Map<string, StepMark>>()
  readonly billing = newBilling()
  readonly investments = newInvestments()
  readonly frontendErrors: KeptErrorReport[] = []
  /** The lines of the server's settings file. */
  readonly environment = usualEnvironment()
  readonly askedRuns: AskedRuns = []
  readonly featureFlags = usualFlags()
  /** Analyses that somebody asked for, oldest first. */
  readonly analyses: OrderedAnalysis[] = []
  readonly playgrounds = newPlaygrounds()
  /** How many lines of each log file were cleared, by the file's id. */
  readonly clearedLines = new Map<number, number>()
  readonly logScan: LogScan
  /** Files that staff have uploaded, latest first. */
  readonly platformFiles: KeptFile[]
  readonly operations: Operations
  readonly documents: ReturnType<typeof usualDocuments>
  readonly featureRequests: FeatureRequest[]
  readonly blogPosts: BlogPost[]
  readonly campaigns: CampaignRecord[]
  /** The market times at which bots were last let out of safe mode. */
  readonly resumedAt = new Map<BotRecord, number>()
  readonly markets = new Set<MarketKey>(['nifty_50', 'bank_nifty', 'sensex', 'nifty_fin_service', 'nifty_mid_select'])
  /** Whether one open page listens to all of these channels. The service, which holds the connections, sets it. */
  isHeardTogether: (channels: string[]) => boolean = () => false
  private readonly listeners = new Set<(event: WorldEvent) => void>()
  private due: { at: number; happen: () => void }[] = []
  /** The market time up to which the bots have traded. */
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
    this.prices = pricesFor(seed)
    this.reached = this.time()
  }

  /** The market's present time, in whole seconds. */
  time = () => this.clock.now()
  nextId = () => ++this.lastId

  person = (id: unknown) =>
    (isOfCrowd(Number(id)) ? this.crowd() : this.people).find((person) => person.id === Number(id))
  botsOf = (userId: number) => this.bots.filter((bot) => bot.userId === userId)
  brokerAccountsOf = (userId: number) => this.brokerAccounts.filter((account) => account.userId === userId)
  /** The user's accounts at real brokers, without the paper account. */
  accountsAtBrokersOf = (userId: number) => this.brokerAccountsOf(userId).filter(({ isMock }) => !isMock)
  /** The user's positions. The loop is written for speed, since lists ask for hundreds of users at once. */
  positionsOf = (userId: number) => {
    const own: Position[] = []
    for (const position of this.positions.values()) if (position.bot.userId === userId) own.push(position)
    return own
  }
  positionsOfBot = (bot: BotRecord) => [...this.positions.values()].filter((position) => position.bot === bot)

  /** Thousands of further users. They are made when somebody first asks for them. */
  crowd = (): Person[] => {
    if (!this.many) {
      this.many = createCrowd(this)
      addCrowdTrading(this, this.many)
      addPaidPlans(this, this.many)
      addCrowdTalks(this, this.many)
    }
    return this.many
  }

  /** Runs a function after `delay` milliseconds. */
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

  /**
   * Lets the bots trade up to the present. Their steps lie on a fixed grid, so it doesn't matter how often this is
   * called.
   */
  advance(): void {
    confirmAwaited(this)
    this.runDue()
    const now = this.time()
    if (dayNumber(now) !== dayNumber(this.reached)) {
      this.runUntil(sessionEnd(dayNumber(this.reached)))
      for (const { id } of this.people) tellDailyReport(this, id, dayNumber(this.reached))
      this.reached = sessionStart(dayNumber(now))
      for (const bot of this.bots)
        if (bot.safeModeConversionType?.startsWith('safeMode')) leaveSafeMode(this, bot, this.reached)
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
