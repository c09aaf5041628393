import type { AdminBotMethods } from '@/types/remote/admin/bots'
import type { Call } from '../http/context'
import type { Serves } from '../http/serves'
import { saveSettings, viewedBot } from '../world/botSettings'
import { lookCloser } from '../world/closerLook'
import { Args } from '../http/args'
import { adminBotsList, adminBotsSummary, getAllBots, getUsersWithBots } from './adminBotLists'
import { accountsOf } from './demateAccount'
import { staffOnly } from './staffOnly'

/** The settings stand in `botData`, apart from the owner's id. */
function updateUserBot({ world, user, args }: Call) {
  const bot = viewedBot(world, user, args.number('botId'))
  saveSettings(world, user, bot, new Args({}, args.fields.botData))
  return { success: true, message: 'Bot saved', data: { id: bot.id } }
}

function getUserDemateAccounts({ world, args, origin }: Call) {
  const person = world.person(args.number('userId'))
  if (person) lookCloser(world, person)
  return { data: accountsOf(world, args.number('userId'), origin) }
}

/** The staff's steps on users' bots. */
export const adminBots: Serves<'admin', keyof AdminBotMethods> = staffOnly({
  adminBotsList: { flat: adminBotsList },
  adminBotsSummary: { flat: adminBotsSummary },
  getUsersWithBots: { flat: getUsersWithBots },
  getAllBots: { flat: getAllBots },
  updateUserBot: { nested: updateUserBot },
  getUserDemateAccounts: { either: getUserDemateAccounts },
})
