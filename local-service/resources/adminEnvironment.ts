import type { AdminEnvironmentMethods } from '@/types/remote/admin/environment'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { placeOf, settingWith, toEnvItems, valueAt } from '../world/environment'
import { staffOnly } from './staffOnly'

/** The line of the settings file that holds the named setting. */
function found({ world, args }: Call): number {
  const place = placeOf(world.environment, args.text('key') ?? '')
  if (place < 0) throw notFound('Variable')
  return place
}

function settingOf({ args }: Call): string {
  const { value } = args.fields
  return settingWith(args.text('key') ?? '', typeof value === 'string' ? value : '')
}

function adminEnvCreate(call: Call) {
  const { world, args } = call
  const key = args.text('key') ?? ''
  check({
    key:
      (!/^[A-Z0-9_]+$/.test(key) && 'Use A–Z, 0–9, and _ only') ||
      (placeOf(world.environment, key) >= 0 && 'Key already exists'),
  })
  world.environment.push(settingOf(call))
  return { success: true, message: 'Variable added' }
}

function adminEnvUpdate(call: Call) {
  call.world.environment[found(call)] = settingOf(call)
  return { success: true, message: 'Variable updated' }
}

const CACHES = ['Config', 'Routes', 'Views', 'Events']

export const adminEnvironment: Serves<'admin', keyof AdminEnvironmentMethods> = staffOnly({
  adminEnvList: { flat: ({ world }) => ({ data: { items: toEnvItems(world.environment) } }) },
  adminEnvShow: { nested: (call) => ({ data: { value: valueAt(call.world.environment, found(call)) } }) },
  adminEnvCreate: { nested: adminEnvCreate },
  adminEnvUpdate: { nested: adminEnvUpdate },
  adminEnvDownload: {
    flat: ({ world }) => ({ data: { content: `${world.environment.join('\n')}\n`, filename: '.env' } }),
  },
  adminRecacheAll: {
    flat: () => ({
      data: { results: CACHES.map((label) => ({ label, success: true, output: `${label} cached successfully.` })) },
    }),
  },
})
