import type { InstrumentRow, PlaygroundOrderAttempt } from '@/types/playground'
import { instrumentsOf, toStaffDerivative, type Instrument } from './derivatives'
import { indexOf } from './indices'
import { contractNear } from './suggestedScripts'
import type { World } from './world'

/** The orders and trades that staff have tried out. */
export interface Playgrounds {
  /** The orders that were tried out, latest first. */
  attempts: PlaygroundOrderAttempt[]
  /** Ids of the trades that were opened in the playground. They stand among all others. */
  trades: Set<number>
}

export const newPlaygrounds = (): Playgrounds => ({ attempts: [], trades: new Set() })

export const tradable = (world: World) => instrumentsOf(world).filter(({ isExpired }) => !isExpired)

export const instrumentWith = (world: World, script: string | null) =>
  tradable(world).find((instrument) => instrument.script === script)

/** A call and a put at the money of the two great indices, and the first index itself. */
export function suggested(world: World): Instrument[] {
  const contracts = ['nifty_50', 'bank_nifty'].flatMap((key) =>
    (['CE', 'PE'] as const).map((type) => contractNear(world, indexOf(key), type, 0).id),
  )
  const known = tradable(world)
  const options = contracts.flatMap((id) => known.find((instrument) => instrument.id === id) ?? [])
  return [...options, ...known.slice(0, 1)]
}

export function toInstrumentRow(world: World, instrument: Instrument): InstrumentRow {
  const { id, name, script, contract } = instrument
  return {
    id,
    name,
    script,
    ltp: toStaffDerivative(world, instrument).ltp,
    is_index: !contract,
    option_direction: contract?.type ?? '',
    strike_price: contract?.strike ?? null,
  }
}
