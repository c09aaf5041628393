import type { CommandResult } from '@/types/command'
import type { World } from '../world'
import { CURRENT_MACHINE } from './machines'
import { scale } from './scaling'
import { TRADE_COMMANDS } from './tradeCommands'

export interface Command {
  name: string
  description: string
  /** The names of the command's options. */
  options: string[]
  /** Runs the command and returns its output. */
  run: (world: World, options: Record<string, string>) => string
}

export const COMMANDS: Command[] = [
  ...TRADE_COMMANDS,
  {
    name: 'app:sync-derivative',
    description: 'Load the contracts that can be traded',
    options: [],
    run: ({ markets }) => `Contracts of ${markets.size} markets are up to date.`,
  },
  {
    name: 'app:sync-holidays-from-upstox',
    description: 'Load the days on which the market is closed',
    options: [],
    run: () => 'Holidays are up to date.',
  },
  {
    name: 'app:derivatives:clean',
    description: 'Remove contracts that nobody has traded',
    options: [],
    run: () => 'Nothing to clean.',
  },
  {
    name: 'app:remove-expired-scripts',
    description: 'Remove contracts that have expired',
    options: [],
    run: () => 'No expired contracts are left.',
  },
  {
    name: 'app:queue-workers-auto-scale',
    description: 'Have the number of queue workers follow the jobs that wait',
    options: [],
    run(world) {
      const { ran, changes = [] } = scale(world, false)
      return ran ? `Programs changed: ${changes.length}` : 'Auto-scale is off.'
    },
  },
  {
    name: 'app:reboot-machine',
    description: 'Start this machine anew',
    options: [],
    run({ operations, now }) {
      operations.bootedAt.set(CURRENT_MACHINE.key, now())
      return `${CURRENT_MACHINE.name} starts anew.`
    },
  },
  {
    name: 'queue:flush',
    description: 'Remove all failed jobs',
    options: [],
    run({ operations }) {
      for (const program of operations.programs) program.failedJobs = 0
      return 'All failed jobs have been removed.'
    },
  },
  {
    name: 'cache:clear',
    description: 'Empty the cache',
    options: [],
    run: () => 'The cache is empty.',
  },
  {
    name: 'config:clear',
    description: 'Have the configuration read anew',
    options: [],
    run: () => 'The configuration is read anew.',
  },
]

export function runCommand(world: World, command: string, options: Record<string, string>): CommandResult {
  const known = COMMANDS.find(({ name }) => name === command)
  if (!known) return { success: false, command, output: '', exitCode: 1, error: `Command "${command}" is not defined.` }
  return { success: true, command, output: known.run(world, options), exitCode: 0 }
}
