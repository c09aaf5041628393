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

/** A machine of the service. */
export interface Machine {
  key: string
  name: string
  status?: boolean
  ip?: string
  domain?: string
  /** How many cores. */
  cpu?: Numeric
  /** With its unit. */
  ram?: string
  processCore?: Numeric | null
  /** Its services, separated by commas. */
  run?: string
  roles?: string[]
  /** In percent, as known when the list was made. */
  cpuUsage?: Numeric | null
  memoryUsage?: Numeric | null
  /** Signs in whoever opens it. */
  magicLoginUrl?: string | null
  aaPanelLoginUrl?: string | null
  aaPanelUsername?: string | null
  aaPanelPassword?: string | null
  /** Whether it is the machine that answers. */
  isCurrent?: boolean
}

export interface MachineList {
  machines?: Machine[]
  currentMachineKey?: string | null
}

/** How a machine gets on with taking over the latest code. */
export interface SelfUpdateAnswer {
  running?: boolean
  pid?: number | null
  started_at?: string | null
  finished_at?: string | null
  exit_code?: number | null
  error?: string | null
  log?: string | null
}
