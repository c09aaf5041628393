import type { MachineKey } from './machines'

/** The service that depends on a program. */
export type Duty = 'feed' | 'open' | 'close' | 'telegram' | 'jobs'

/** A program works through the jobs of one queue with several processes. */
export interface Program {
  key: string
  name: string
  queue: string
  machine: MachineKey
  /** The part of the service to which the program belongs. */
  source: 'hub' | 'market'
  duty: Duty
  /** The configured number of processes. */
  instances: number
  memoryMb: number
  /** The most jobs that wait on a usual day. */
  busiest: number
  /** With more waiting jobs there is an alert. */
  threshold: number
}

const onHub = { machine: 'orvix-hub', source: 'hub', memoryMb: 1024, threshold: 50 } as const

export const PROGRAMS = [
  { ...onHub, key: 'root-bot', name: 'Root Bot', queue: 'rootBotQueue', duty: 'open', instances: 2, busiest: 12 },
  { ...onHub, key: 'child-open', name: 'Child Open', queue: 'childOpenQueue', duty: 'open', instances: 4, busiest: 20 },
  {
    ...onHub,
    key: 'child-close',
    name: 'Child Close',
    queue: 'childCloseQueue',
    duty: 'close',
    instances: 4,
    busiest: 16,
  },
  { ...onHub, key: 'bot-single', name: 'Single Bot', queue: 'botSingleQueue', duty: 'jobs', instances: 2, busiest: 8 },
  { ...onHub, key: 'default', name: 'Default', queue: 'default', duty: 'jobs', instances: 2, busiest: 14 },
  { ...onHub, key: 'telegram', name: 'Telegram', queue: 'telegramQueue', duty: 'telegram', instances: 1, busiest: 10 },
  {
    ...onHub,
    source: 'market',
    key: 'market-feed',
    name: 'Market Feed',
    queue: 'marketFeedQueue',
    duty: 'feed',
    instances: 6,
    memoryMb: 512,
    busiest: 30,
    threshold: 100,
  },
  {
    ...onHub,
    source: 'market',
    key: 'market-sync',
    name: 'Market Sync',
    queue: 'marketSyncQueue',
    duty: 'jobs',
    instances: 1,
    busiest: 6,
  },
  {
    ...onHub,
    machine: 'orvix-node-2',
    key: 'support-ai',
    name: 'Support AI',
    queue: 'supportAiQueue',
    duty: 'jobs',
    instances: 2,
    memoryMb: 2048,
    busiest: 5,
  },
  {
    ...onHub,
    machine: 'orvix-node-2',
    key: 'cloud-deploy',
    name: 'Cloud Deploy',
    queue: 'cloudDeployQueue',
    duty: 'jobs',
    instances: 1,
    busiest: 2,
  },
] as const satisfies Program[]

export type ProgramKey = (typeof PROGRAMS)[number]['key']
