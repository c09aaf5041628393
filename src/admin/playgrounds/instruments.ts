import type { SearchOption } from '@/shared/forms/fields'
import type { Numeric } from '@/types/api'
import type { InstrumentRow } from '@/types/playground'

/** An instrument as the picker offers it. Its `value` is the script. */
export interface InstrumentOption extends SearchOption<string> {
  ltp?: Numeric | null
  isIndex: boolean
  optionDirection: string
}

export const toInstrumentOption = (row: InstrumentRow): InstrumentOption => ({
  value: row.script,
  label: row.name,
  ltp: row.ltp,
  isIndex: row.is_index ?? false,
  optionDirection: row.option_direction ?? '',
})
