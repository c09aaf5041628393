import { remoteCall } from '@/app/remoteCall'
import { logged } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { useBotListStore } from '@/stores/botListStore'
import { fetchDemateAccounts } from '@/stores/demateAccounts'
import type { Bot } from '@/types/bot'
import type { DematAccount } from '@/types/demateAccount'
import type { Trade } from '@/types/trade'

const TRADES_SHOWN = 5

/** Where a bot is read from, and where its changes go. */
interface BotSource {
  /** Fetches the bot with its figures of all time, or of today. */
  show: (id: number, period?: 'today', silent?: boolean) => Promise<Bot | null | undefined>
  latestTrades: (id: number) => Promise<Trade[]>
  save: (id: number, change: Partial<Bot>) => Promise<unknown>
  /** The broker accounts that the bot may trade on. */
  accounts: (bot: Bot) => Promise<DematAccount[]>
}

/**
 * What the page shows of a bot, and what may be done with it there. The panels know nothing else of who looks at the
 * bot.
 */
export interface BotMode extends BotSource {
  /** The kind of record for `useAction`, so that steps on the bot that were begun on another screen are known here. */
  record: string
  title: string
  /** Whether the bot is on the enterprise server. Its id and those of its trades may also belong to others here. */
  isEnterprise: boolean
  canEdit: boolean
  quickActions: 'all' | 'safe mode' | 'none'
  /** Whether the user owns the bot. Only owners copy and delete it. */
  isOwn: boolean
  /** Whether the signed-in user's plan limits the settings and decides on live trading. */
  isBoundByPlan: boolean
  hasOwnerStrip: boolean
  hasReports: boolean
  hasInlineLogs: boolean
  tradesPath: string
  logsPath: string
}

const ownSource: BotSource = {
  show: (id, period, silent = false) => useBotListStore().fetchBot(id, silent, period ?? null),
  async latestTrades(botId) {
    const request = remoteCall('bot', 'botTrades', { data: { botId }, page: 1, perPage: TRADES_SHOWN })
    return recordsOf((await logged(request)).data)
  },
  save: (id, change) => useBotListStore().updateBots({ id, ...change }),
  accounts: fetchDemateAccounts,
}

const ENTERPRISE_FAILED = 'Error fetching enterprise bot:'

async function fetchEnterpriseBot(botId: number, period?: 'today') {
  const request = remoteCall('enterprise-bot', 'botShow', { data: { botId, for: period } })
  return (await logged(request, ENTERPRISE_FAILED)).data
}

async function fetchEnterpriseTrades(botId: number): Promise<Trade[]> {
  const request = remoteCall('enterprise-trade', 'tradeList', { botId, perPage: TRADES_SHOWN, page: 1 })
  return recordsOf((await logged(request, ENTERPRISE_FAILED)).data)
}

const saveEnterpriseBot = (fields: Partial<Bot>) => remoteCall('enterprise-bot', 'saveBot', { data: fields })

const saveBotAsAdmin = (botId: number, botData: Partial<Bot>) =>
  remoteCall('admin', 'updateUserBot', { data: { botId, botData } })

const enterpriseSource: BotSource = {
  show: fetchEnterpriseBot,
  latestTrades: fetchEnterpriseTrades,
  save: (id, change) => saveEnterpriseBot({ id, ...change }),
  accounts: fetchDemateAccounts,
}

const staffSource: BotSource = {
  ...ownSource,
  save: saveBotAsAdmin,
  async accounts({ userId }) {
    if (!userId) return fetchDemateAccounts()
    return recordsOf((await remoteCall('admin', 'getUserDemateAccounts', { data: { userId } })).data)
  },
}

const own: BotMode = {
  ...ownSource,
  record: 'bot',
  title: 'Bot #',
  isEnterprise: false,
  canEdit: true,
  quickActions: 'all',
  isOwn: true,
  isBoundByPlan: true,
  hasOwnerStrip: false,
  hasReports: true,
  hasInlineLogs: false,
  tradesPath: '/trades',
  logsPath: '/bots',
}

export const BOT_MODES: Record<'own' | 'enterprise' | 'admin' | 'investment', BotMode> = {
  own,
  enterprise: {
    ...own,
    ...enterpriseSource,
    record: 'enterprise bot',
    title: 'Enterprise Bot #',
    isEnterprise: true,
    quickActions: 'safe mode',
    isOwn: false,
    hasReports: false,
    tradesPath: '/enterprise-trades',
  },
  admin: {
    ...own,
    ...staffSource,
    title: 'Admin • Bot #',
    isOwn: false,
    isBoundByPlan: false,
    hasOwnerStrip: true,
    hasInlineLogs: true,
    tradesPath: '/admin/trades',
    logsPath: '/admin/bots',
  },
  investment: {
    ...own,
    title: 'Investment Bot #',
    canEdit: false,
    quickActions: 'none',
    isOwn: false,
  },
}
