import type { Numeric } from '@/types/api'
import type { InstrumentRow } from '@/types/playground'

/** An instrument as the picker offers it. */
export interface InstrumentOption {
  id?: number
  script: string
  name: string
  ltp?: Numeric | null
  isIndex: boolean
  optionDirection: string
  strikePrice?: Numeric | null
  displayLabel: string
}

export const toInstrumentOption = (row: InstrumentRow): InstrumentOption => ({
  ...{ id: row.id, script: row.script, name: row.name, displayLabel: row.name, ltp: row.ltp },
  isIndex: row.is_index ?? false,
  optionDirection: row.option_direction ?? '',
  strikePrice: row.strike_price,
})

/** What stands in the field. A script that isn't among the options stands for itself. */
export function shownOption(script: string | undefined, options: readonly InstrumentOption[]): InstrumentOption | null {
  if (!script) return null
  const unknown = { script, name: script, displayLabel: script, isIndex: false, optionDirection: '' }
  return options.find((option) => option.script === script) ?? unknown
}
