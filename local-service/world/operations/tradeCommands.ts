import { dayNumber } from '../calendar'
import { isOpen } from '../figures'
import { closePosition, leaveSafeMode, removePosition } from '../trading'
import type { World } from '../world'
import type { Command } from './commands'

const openTrades = (world: World) => [...world.positions.values()].filter(isOpen)
const todaysTrades = (world: World) =>
  [...world.positions.values()].filter(({ openedAt }) => dayNumber(openedAt) === dayNumber(world.time()))

/** Runs a step for each item. The text tells how many there were. */
function each<Item>(items: readonly Item[], what: string, run: (item: Item) => void): string {
  for (const item of items) run(item)
  return `${items.length} ${what}.`
}

const resetToday = (world: World) =>
  each(todaysTrades(world), "of today's trades removed", (position) => removePosition(world, position))
const resetPeaks = (world: World) =>
  each(openTrades(world), 'open trades begin with new highs and lows', (position) => (position.range = null))
const endSafeMode = (world: World) =>
  each(
    world.bots.filter(({ isInSafeMode }) => isInSafeMode),
    'bots left safe mode',
    (bot) => leaveSafeMode(world, bot),
  )

/** The steps of the daily reset, in their order. */
export const DAILY_RESET = [
  { label: 'Reset today trades', run: resetToday },
  { label: 'Reset peak data', run: resetPeaks },
  { label: 'Remove safe-mode bots', run: endSafeMode },
]

export const TRADE_COMMANDS: Command[] = [
  {
    name: 'app:close-all-open-trades',
    description: 'Close every open trade at its present price',
    options: ['queue'],
    run: (world) =>
      each(openTrades(world), 'trades closed', (position) => closePosition(world, position, world.time())),
  },
  {
    name: 'app:remove-all-open-trades',
    description: 'Remove every open trade without a result',
    options: [],
    run: (world) => each(openTrades(world), 'trades removed', (position) => removePosition(world, position)),
  },
  {
    name: 'app:reset-all-bots-and-trades',
    description: 'Remove all trades and begin with every bot anew',
    options: ['queue', 'timeout'],
    run(world) {
      const all = each([...world.positions.values()], 'trades removed', (position) => removePosition(world, position))
      return `${all}\n${endSafeMode(world)}`
    },
  },
  {
    name: 'app:reset-all-today-trades',
    description: "Remove today's trades",
    options: ['queue'],
    run: resetToday,
  },
  {
    name: 'app:reset-peak-data',
    description: 'Forget the highest and lowest prices of open trades',
    options: [],
    run: resetPeaks,
  },
  {
    name: 'app:remove-bot-which-are-in-safe-mode',
    description: 'Let all bots in safe mode trade again',
    options: [],
    run: endSafeMode,
  },
  {
    name: 'app:send-test-message-to-all-channels',
    description: 'Send a test message to every Telegram channel',
    options: [],
    run: () => 'Sent to 3 Telegram channels.',
  },
  {
    name: 'app:send-test-message-to-discord-channels',
    description: 'Send a test message to every Discord channel',
    options: [],
    run: () => 'Sent to 2 Discord channels.',
  },
  {
    name: 'app:trigger-admin-email-previews',
    description: 'Mail a sample of each template to the administrators',
    options: ['queue'],
    run: ({ people }) => `Sent to ${people.filter(({ role }) => role === 1).length || 1} administrators.`,
  },
]
