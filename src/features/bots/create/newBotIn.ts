import type { BotSaveAnswer } from '@/types/bot'

/** The id of the bot that was created, if the answer tells it. */
export const newBotIn = (answer: BotSaveAnswer) => ({ id: answer.data?.id ?? answer.id ?? null })
