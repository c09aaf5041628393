import type { CommandMethods } from '@/types/remote/command'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import type { Serves } from '../http/serves'
import { projectionOf, type ProjectionTerms } from '../world/billing/projection'
import { COMMANDS, runCommand } from '../world/operations/commands'
import { DAILY_RESET } from '../world/operations/tradeCommands'
import { scheduleDefinitions } from '../world/schedule'
import { staffOnly } from './staffOnly'

/** The limits of each term, and its name in a refusal. */
const TERMS: Record<keyof ProjectionTerms, readonly [least: number, largest: number, name: string]> = {
  botCount: [1, 10_000, 'Start bots'],
  botAverageProfit: [0, 1e7, 'The profit of a bot'],
  botInvestment: [0, 1e8, 'The capital of a bot'],
  months: [1, 120, 'Months'],
  serverCosting: [0, 1e8, 'The server cost'],
  salaryCosting: [0, 1e8, 'Salaries'],
  partners: [1, 100, 'Partners'],
  serverCostPer100Bots: [0, 1e8, 'The server cost for 100 bots'],
}

function revenueProjection({ args }: Call) {
  const names = Object.keys(TERMS) as (keyof ProjectionTerms)[]
  const given = Object.fromEntries(names.map((name) => [name, args.number(name) ?? NaN])) as ProjectionTerms
  const problems = names.map((name) => {
    const [least, largest, label] = TERMS[name]
    const isFine = given[name] >= least && given[name] <= largest
    return [name, !isFine && `${label} must be between ${least} and ${largest}.`]
  })
  check(Object.fromEntries(problems))
  return { data: projectionOf(given) }
}

function executeCommand({ world, args }: Call<'command' | 'options'>) {
  const options = Object.entries(args.fields.options ?? {}).map(([name, value]) => [name, String(value)])
  return { data: runCommand(world, args.text('command') ?? '', Object.fromEntries(options)) }
}

/**
 * Runs a command by its whole line. Only `run:pending` is known: it runs scheduled commands again whose last run has
 * failed.
 */
function run({ world, args }: Call) {
  check({ command: args.text('command') !== 'app:service-manager run:pending' && 'This command is not known.' })
  for (const { id, last_run_status } of scheduleDefinitions(world))
    if (last_run_status === 'failed') world.askedRuns.push({ definition: id, at: world.now() })
  return { success: true }
}

function runDailyReset({ world }: Call) {
  const reports = DAILY_RESET.map(({ label, run }) => ({ label, output: run(world) }))
  return {
    data: {
      success: true,
      label: 'Daily Market Reset',
      output: reports.map(({ output }) => output).join('\n'),
      steps: reports.map(({ label }) => ({ label, success: true })),
    },
  }
}

/** "deployHub" is the only script that staff may run from here. */
const runScript = ({ args }: Call<'script'>) => ({ data: { success: args.text('script') === 'deployHub' } })

export const command: Serves<'command', keyof CommandMethods> = staffOnly({
  run: { flat: run },
  listCommands: {
    flat: () => ({
      data: { commands: COMMANDS.map(({ name, description, options }) => ({ name, description, options })) },
    }),
  },
  runDailyReset: { flat: runDailyReset },
  revenueProjection: { nested: revenueProjection },
  runScript: { nested: runScript },
  executeCommand: { nested: executeCommand },
})
