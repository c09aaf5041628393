import type { Call } from '../http/context'
import { createBot as create } from '../world/botSettings'
import { botShow, saveBot } from './bot'
import { listOf } from './botLists'
import type { Serves } from '../http/serves'

const botList = (call: Call) => listOf(call, ({ isEnterprise }) => isEnterprise)

function createBot({ world, user, args }: Call) {
  const { id, name } = create(world, user, args, { isEnterprise: true })
  return { success: true, message: 'Bot created', data: { id, name } }
}

/** Bots on the enterprise server. They answer like a user's own bots, but have a list of their own. */
export const enterpriseBot: Serves<'enterprise-bot'> = {
  botList: { flat: botList },
  botShow: { nested: botShow },
  saveBot: { nested: saveBot },
  createBot: { nested: createBot },
}
