import type { Bot, BotSaveAnswer } from '../../bot'
import type { DematAccount } from '../../demateAccount'
import type { Data } from '../answers'

/** What the staff does with the bots of users. */
export interface AdminBotMethods {
  updateUserBot: (body: { data: { botId: number; botData: Partial<Bot> } }) => BotSaveAnswer
  getUserDemateAccounts: (body: { userId: number } | { data: { userId: number } }) => Data<DematAccount[]>
}
