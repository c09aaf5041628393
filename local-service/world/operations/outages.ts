import type { World } from '../world'
import { goOn } from './backlog'
import type { ProgramKey } from './programs'
import { instancesOf, programNamed } from './supervisor'

const MINUTE = 60_000

interface Outage {
  program: ProgramKey
  hoursAgo: number
  minutes: number
}

/** Stops of programs before the world began, oldest first. None of these programs trades. */
const OUTAGES: Outage[] = [
  { program: 'default', hoursAgo: 460, minutes: 12 },
  { program: 'market-sync', hoursAgo: 266, minutes: 55 },
  { program: 'telegram', hoursAgo: 98, minutes: 34 },
  { program: 'cloud-deploy', hoursAgo: 21, minutes: 16 },
  { program: 'telegram', hoursAgo: 2, minutes: 9 },
]

export function addOutages(world: World): void {
  for (const { program: key, hoursAgo, minutes } of OUTAGES) {
    const program = programNamed(world, key)
    if (!program) continue
    const from = world.now() - hoursAgo * 60 * MINUTE
    goOn(world, program, { from, workers: 0 })
    goOn(world, program, { from: from + minutes * MINUTE, workers: instancesOf(program) })
  }
}
