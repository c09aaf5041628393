import type { Numeric } from './api'

interface Storage {
  usagePercent?: Numeric | null
  /** With their unit. */
  usedFormatted?: string
  totalFormatted?: string
}

/** What a machine is busy with now. */
export interface MachineStats {
  uptime?: string
  cpu?: { usage?: Numeric | null; cores?: Numeric }
  memory?: Storage
  storage?: Storage
  /** How many processes wanted to run at once, on average over so many minutes. */
  load?: { '1min'?: Numeric; '5min'?: Numeric; '15min'?: Numeric; cores?: Numeric; percent1min?: Numeric }
  machine?: { name?: string }
  /** In place of the figures when they can't be read. */
  error?: string
}
