import { isRecord } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import type { Field, FieldValues } from '@/shared/forms/fields'
import type { AutoScaleConfig, AutoScaleRunResult } from '@/types/queueWorkload'

/** The values that stand for missing figures. */
const USUAL = {
  cooldown_seconds: 90,
  pending_per_worker_target: 25,
  max_instances_cap: 32,
  memory_step_mb: 512,
  memory_max_mb: 16_384,
}

/** Completes the settings with the usual values for what is missing. */
export function settingsOf(told: FieldValues = {}): AutoScaleConfig {
  const figures = Object.entries(USUAL).map(([name, usual]) => [name, toNumber(told[name], usual)])
  return {
    ...(Object.fromEntries(figures) as typeof USUAL),
    enabled: Boolean(told.enabled),
    scale_memory: Boolean(told.scale_memory),
    apply_supervisor: Boolean(told.apply_supervisor ?? true),
  }
}

/** Reads the settings in an answer, which come bare or under `config`. Null if the answer holds none. */
export function readSettings(answer: unknown): AutoScaleConfig | null {
  const told = isRecord(answer) && 'config' in answer ? answer.config : answer
  return isRecord(told) ? settingsOf(told) : null
}

const changesIn = ({ changes }: AutoScaleRunResult) => (Array.isArray(changes) ? changes.length : 0)

/** The notice after a run. `isDry` tells what was asked for. */
export function runNotice(result: AutoScaleRunResult, isDry: boolean): ['positive' | 'info' | 'warning', string] {
  const { ran, supervisor } = result
  if (supervisor?.ok === false) return ['warning', supervisor.message || 'Supervisor step failed.']
  if (ran === false) {
    const purpose = isDry ? 'preview changes from current queue depth' : 'apply scaling from queue depth'
    return ['info', `Turn on auto-scale to ${purpose}.`]
  }
  if (!isDry) return ['positive', 'Auto-scale run completed.']
  return ['positive', changesIn(result) ? 'Dry run completed.' : 'Dry run: no scaling changes needed.']
}

/** Sums up a run as in "Dry run · 1 program change". */
export function runSummary(result: AutoScaleRunResult): string {
  const count = changesIn(result)
  return `${result.dry_run ? 'Dry run' : 'Apply run'} · ${count} program ${count === 1 ? 'change' : 'changes'}`
}

export const TARGET_FIELDS: Field[] = [
  {
    name: 'pending_per_worker_target',
    label: 'Target pending per worker',
    kind: 'number',
    min: 1,
    max: 5000,
    hint: 'Roughly one worker per this many pending jobs.',
  },
  {
    name: 'max_instances_cap',
    label: 'Max worker processes (global cap)',
    kind: 'number',
    min: 1,
    max: 64,
    hint: 'Ceiling per program, before any per-program caps in settings.',
  },
  {
    name: 'cooldown_seconds',
    label: 'Cooldown (seconds)',
    kind: 'number',
    min: 30,
    max: 3600,
    hint: 'Minimum time between auto changes per program.',
  },
]

export const MEMORY_FIELDS: Field[] = [
  {
    name: 'memory_step_mb',
    label: 'Memory step (MB)',
    kind: 'number',
    min: 64,
    max: 8192,
    hint: 'Per scale step when instances move.',
  },
  {
    name: 'memory_max_mb',
    label: 'Memory ceiling (MB)',
    kind: 'number',
    min: 256,
    max: 131_072,
    hint: 'Upper bound for auto-tuned memory.',
  },
]
