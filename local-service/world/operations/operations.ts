import type { AutoScaleConfig } from '@/types/queueWorkload'
import type { SupervisorAction } from '@/types/supervisor'
import { newFeed, type Feed } from './feed'
import { PROGRAMS, type Program } from './programs'

/** A time in which a program went on with the same number of workers. */
interface Spell {
  from: number
  /** 0 while the program is stopped. */
  workers: number
  /** Waiting jobs at the start beyond the usual number; below 0 after the queue was cleared. */
  extra: number
}

export interface RunningProgram extends Program {
  /** The program's spells, oldest first. The past of its queue follows from them. */
  spells: Spell[]
  /** Values that staff or the scaling have set in place of the configuration. */
  override: { instances: number; memory_mb: number } | null
  failedJobs: number
}

/** The programs of the service, and the staff's steps on them. */
export interface Operations {
  beganAt: number
  /** The time of each machine's last restart, by the machine's key. */
  bootedAt: Map<string, number>
  /** The time at which each enterprise machine last began to update its code, by the machine's key. */
  updatedAt: Map<string, number>
  /** The time at which staff brought each user onto the enterprise machine, by user id. */
  allottedAt: Map<number, number>
  programs: RunningProgram[]
  /** The staff's steps on programs, latest first. */
  actions: SupervisorAction[]
  autoScale: AutoScaleConfig
  /** The time at which the scaling last changed each program, by the program's key. */
  scaledAt: Map<string, number>
  feed: Feed
}

export const newOperations = (beganAt: number): Operations => ({
  beganAt,
  bootedAt: new Map(),
  updatedAt: new Map(),
  allottedAt: new Map(),
  programs: PROGRAMS.map((program: Program) => ({
    ...program,
    spells: [{ from: -Infinity, workers: program.instances, extra: 0 }],
    override: null,
    failedJobs: program.key === 'telegram' ? 3 : 0,
  })),
  actions: [],
  autoScale: {
    enabled: false,
    apply_supervisor: true,
    cooldown_seconds: 90,
    pending_per_worker_target: 25,
    max_instances_cap: 32,
    scale_memory: false,
    memory_step_mb: 512,
    memory_max_mb: 16_384,
  },
  scaledAt: new Map(),
  feed: newFeed(beganAt),
})
