import type { AutoScaleConfig } from '@/types/queueWorkload'
import type { SupervisorAction } from '@/types/supervisor'
import { newFeed, type Feed } from './feed'
import { PROGRAMS, type Program } from './programs'

/** How a program went on from a moment. */
interface Spell {
  from: number
  /** 0: stopped. */
  workers: number
  /** Jobs that waited beyond the usual; below 0 after the queue was cleared. */
  extra: number
}

export interface RunningProgram extends Program {
  /** Oldest first: the past of its queue is told from them. */
  spells: Spell[]
  /** What staff or the scaling have set in place of the configuration. */
  override: { instances: number; memory_mb: number } | null
  failedJobs: number
}

/** The service's own work: what runs, and what staff have done to it. */
export interface Operations {
  beganAt: number
  /** When a machine was last started anew, by its key. */
  bootedAt: Map<string, number>
  /** When an enterprise machine last began to take over the latest code, by its key. */
  updatedAt: Map<string, number>
  /** When staff have brought a user onto the enterprise machine, by the user's id. */
  allottedAt: Map<number, number>
  programs: RunningProgram[]
  /** Latest first. */
  actions: SupervisorAction[]
  autoScale: AutoScaleConfig
  /** When the scaling last changed a program, by its key. */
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
