import type { Call } from '../http/context'
import { createBot as create } from '../world/botSettings'
import { botShow, saveBot } from './bot'
import { listOf } from './botLists'

/** The bots on the enterprise server answer like a user's own ones, from a list of their own. */
export { botShow, saveBot }

export const botList = (call: Call) => listOf(call, ({ isEnterprise }) => isEnterprise)

export function createBot({ world, user, args }: Call) {
  const { id, name } = create(world, user, args, { isEnterprise: true })
  return { success: true, message: 'Bot created', data: { id, name } }
}
