import type { BotRecord } from './bots'
import { isoText } from './calendar'
import type { Person } from './people'
import type { World } from './world'

/** Fields that follow from others or from the market. Nobody changes them by hand, so no change of theirs is noted. */
const NO_SETTINGS = new Set<string>([
  'botTypeKey',
  'isInSafeMode',
  'isSoftTargetPaused',
  'safeModeActivatedAt',
  'safeModeConversionType',
] satisfies (keyof BotRecord)[])

/** Changes a bot's settings, and notes who did it and which settings became different. */
export function noteChange(world: World, by: Person, bot: BotRecord, change: () => void): void {
  const before = Object.entries(bot).filter(([key]) => !NO_SETTINGS.has(key))
  change()
  const after = new Map<string, unknown>(Object.entries(bot))
  const changed = before.filter(([key, value]) => after.get(key) !== value)
  if (!changed.length) return
  world.botChanges.unshift({
    id: world.nextId(),
    botId: bot.id,
    user_name: by.name,
    created_at: isoText(world.now()).slice(0, 19).replace('T', ' '),
    changed_fields: changed.map(([key]) => key),
    old_values: Object.fromEntries(changed),
    new_values: Object.fromEntries(changed.map(([key]) => [key, after.get(key)])),
  })
}
