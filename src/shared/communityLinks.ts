import { buildSettings } from './buildSettings'

/** Opens the bot at its main menu. */
export const telegramBotAddress = () => `${buildSettings.telegramBotUrl}?start=main-menu`

/** "@name", after the last part of an address. */
export const handleOf = (address: string) => `@${address.split('/').at(-1)?.replace(/^@/, '') ?? ''}`
