import type { Bot, BotSaveAnswer } from '../bot'
import type { BotMethods } from './bot'

/** The bots on the enterprise server that is allotted to the user. */
export interface EnterpriseBotMethods extends Pick<BotMethods, 'botList' | 'botShow' | 'saveBot'> {
  createBot: (body: { data: Partial<Bot> }) => BotSaveAnswer
}
