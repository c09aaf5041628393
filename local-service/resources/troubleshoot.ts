import type { TroubleshootMethods } from '@/types/remote/admin/troubleshoot'
import type { TroubleshootResult } from '@/types/troubleshoot'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { startProgram, stopProgram } from '../world/operations/supervisor'
import { STRATEGIES } from '../world/strategies'
import { staffOnly } from './staffOnly'

const TEMPLATES = [
  { label: 'Daily Report', view: 'emails.daily-report', description: 'The results of a day' },
  { label: 'Welcome', view: 'emails.welcome', description: 'After signing up' },
  { label: 'Plan Expires', view: 'emails.plan-expires', description: 'Three days before a plan ends' },
]
const CHANNELS = { sendAllTelegram: ['alerts', 'trades', 'staff'], sendAllDiscord: ['general', 'alerts'] }

const done = (message: string, rest: Partial<TroubleshootResult> = {}) => ({
  data: { success: true, message, ...rest },
})
const answers = (message: string, output?: string) => () => done(message, { output })

function steer({ world }: Call, ways: readonly (typeof startProgram)[], told: string) {
  const { programs } = world.operations
  for (const way of ways) for (const program of programs) way(world, program)
  return done(told, { output: programs.map(({ key }) => `${key}: ${told.toLowerCase()}`).join('\n') })
}

function toggleFeatureFlag({ world, args }: Call) {
  const flag = world.featureFlags.find(({ key }) => key === args.text('key'))
  if (!flag) throw notFound('Flag')
  const field = args.text('field') === 'beta_value' ? 'beta_value' : 'value'
  flag[field] = args.flag('value') ?? flag[field]
  const traders = new Set(world.bots.filter(({ status }) => status).map(({ userId }) => userId))
  return { data: { notified_users: args.flag('notify_users') ? traders.size : 0 } }
}

function bulkChangeStrategy({ world, args }: Call) {
  const from = args.number('old_strategy_id')
  const to = args.number('new_strategy_id')
  const wanted = STRATEGIES.find(({ id }) => id === to)
  check({ new_strategy_id: !wanted && 'Choose a strategy.' })
  const changed = world.bots.filter(({ strategies_id }) => strategies_id === from)
  for (const bot of changed) bot.strategies_id = to
  return { data: { message: `${changed.length} bots now use ${wanted?.name}` } }
}

const mailTo = ({ args }: Call) => {
  check({ email: !/@/.test(args.text('email') ?? '') && 'Give a valid e-mail address.' })
  return done(`Sent to ${args.text('email')}`)
}

export const troubleshoot: Serves<'admin/troubleshoot', keyof TroubleshootMethods> = staffOnly({
  getStrategies: { flat: () => ({ data: { strategies: [...STRATEGIES] } }) },
  getEmailTemplates: { flat: () => ({ data: { templates: TEMPLATES } }) },
  getFeatureFlags: { flat: ({ world }) => ({ data: { flags: world.featureFlags } }) },
  toggleFeatureFlag: { nested: toggleFeatureFlag },
  bulkChangeStrategy: { nested: bulkChangeStrategy },
  clearSystemCache: { nested: answers('All caches are empty', 'Application cache cleared successfully.') },
  recacheSystem: { nested: answers('All caches were built anew', 'Config, events, views and routes cached.') },
  rebuildFrontend: { nested: answers('The client was built anew', 'built in 12.4s') },
  supervisorStart: { nested: (call) => steer(call, [startProgram], 'Started') },
  supervisorStop: { nested: (call) => steer(call, [stopProgram], 'Stopped') },
  supervisorRestart: { nested: (call) => steer(call, [stopProgram, startProgram], 'Restarted') },
  cronRestart: { nested: answers('Cron was restarted') },
  generateMarketBlog: { nested: answers('The market blog post was written') },
  sendPreviewEmail: { nested: mailTo },
  sendEmailPreview: { nested: mailTo },
  sendAllTelegram: { nested: () => done('Message sent', { sent_to_channels: CHANNELS.sendAllTelegram }) },
  sendAllDiscord: { nested: () => done('Message sent', { sent_to_channels: CHANNELS.sendAllDiscord }) },
})
