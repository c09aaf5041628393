import { buildSettings } from '@/shared/buildSettings'

/** The Telegram bot, opened at its main menu. */
export const telegramBotAddress = () => `${buildSettings.telegramBotUrl}?start=main-menu`

/** Chat groups of the product's traders. */
export const communityLinks = () => [
  { label: 'Telegram', icon: 'send', address: telegramBotAddress() },
  { label: 'Discord', icon: 'forum', address: buildSettings.communityUrl },
]

/** The last part of an address as a handle, such as "@orvixbot". */
export const handleOf = (address: string) => `@${address.split('/').at(-1)?.replace(/^@/, '') ?? ''}`
