import { NEW_BOT } from './bots'
import { openPaperAccount } from './brokerAccounts'
import type { World } from './world'

/** Gives new users what all begin with: a paper account, and a bot that trades on it once they switch it on. */
export function welcome(world: World, userId: number): void {
  const { id: demate_accounts_model_id } = openPaperAccount(world, userId)
  world.bots.push({ ...NEW_BOT, id: world.nextId(), userId, name: 'Paper Trading Bot', demate_accounts_model_id })
}
