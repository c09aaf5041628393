import type { Numeric } from './api'

interface Storage {
  usagePercent?: Numeric | null
  /** Sizes as texts, with their unit. */
  usedFormatted?: string
  totalFormatted?: string
}

/** The present load of a machine. */
export interface MachineStats {
  uptime?: string
  cpu?: { usage?: Numeric | null; cores?: Numeric }
  memory?: Storage
  storage?: Storage
  /** The average number of processes that wanted to run at once, over the last 1, 5 and 15 minutes. */
  load?: { '1min'?: Numeric; '5min'?: Numeric; '15min'?: Numeric; cores?: Numeric; percent1min?: Numeric }
  machine?: { name?: string }
  /** Sent in place of the figures when they can't be read. */
  error?: string
}

/** A machine of the service. */
export interface Machine {
  key: string
  name: string
  status?: boolean
  ip?: string
  domain?: string
  /** The number of cores. */
  cpu?: Numeric
  /** A size with its unit. */
  ram?: string
  processCore?: Numeric | null
  /** The services that run on the machine, separated by commas. */
  run?: string
  roles?: string[]
  /** In percent, at the time the list was made. */
  cpuUsage?: Numeric | null
  memoryUsage?: Numeric | null
  /** A secret address: whoever opens it is signed in. */
  magicLoginUrl?: string | null
  aaPanelLoginUrl?: string | null
  aaPanelUsername?: string | null
  aaPanelPassword?: string | null
  /** Whether this is the machine that answered the request. */
  isCurrent?: boolean
}

export interface MachineList {
  machines?: Machine[]
  currentMachineKey?: string | null
}

/** The progress of a machine in updating itself to the latest code. */
export interface SelfUpdateAnswer {
  running?: boolean
  pid?: number | null
  started_at?: string | null
  finished_at?: string | null
  exit_code?: number | null
  error?: string | null
  log?: string | null
}
