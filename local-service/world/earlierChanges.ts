import { isoText } from './calendar'
import { between, chance, pick } from './random'
import type { World } from './world'

const DAYS = 30
const DAY = 86_400_000
/** The settings that change, the most frequent ones first. */
const FIELDS = ['maxBudgetForBotAction', 'allowedLot', 'maxBudgetPerScript', 'maxHedge', 'maxSlipPercentage'] as const

/**
 * Adds changes that other users have made to their bots in the last weeks. Each led to the value that the next change
 * found.
 */
export function addEarlierChanges(world: World): void {
  const drawn = world.bots.flatMap((bot) => {
    const owner = world.person(bot.userId)
    if (!owner || owner.id <= 20) return []
    const draw = (...what: number[]) => chance(world.seed, bot.id, 400, ...what)
    return Array.from({ length: 2 + Math.floor(draw(0) * 12) }, (_, place) => ({
      bot,
      owner,
      at: world.now() - between(draw(place, 1), 0, DAYS) * DAY,
      field: pick(draw(place, 2) ** 1.7, FIELDS),
    }))
  })
  // The value that the next change found, by bot and field. The loop goes backwards in time, since only the value after
  // the last change is known: it is the present one.
  const later = new Map<string, number>()
  for (const { bot, owner, at, field } of drawn.sort((one, other) => other.at - one.at)) {
    const key = `${bot.id} ${field}`
    const set = Number(bot[field])
    const after = later.get(key) ?? set
    const before = after === set ? set * 2 : set
    later.set(key, before)
    world.botChanges.push({
      id: world.nextId(),
      botId: bot.id,
      user_name: owner.name,
      created_at: isoText(at).slice(0, 19).replace('T', ' '),
      changed_fields: [field],
      old_values: { [field]: before },
      new_values: { [field]: after },
    })
  }
}
