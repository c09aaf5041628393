import type { BotSaveAnswer } from '@/types/bot'

/** Reads the id of the created bot from the answer; null if the answer doesn't tell it. */
export const newBotIn = (answer: BotSaveAnswer) => ({ id: answer.data?.id ?? answer.id ?? null })
