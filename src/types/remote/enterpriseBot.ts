import type { Bot, BotSaveAnswer } from '../bot'
import type { BotMethods } from './bot'

/** Requests about the bots on the enterprise machine that is allotted to the user. */
export interface EnterpriseBotMethods extends Pick<BotMethods, 'botList' | 'botShow' | 'saveBot'> {
  createBot: (body: { data: Partial<Bot> }) => BotSaveAnswer
}
