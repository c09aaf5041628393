import type { LogErrorCounts, ScannedLogError } from '@/types/logFile'
import { isoText } from '../calendar'
import type { World } from '../world'
import { clearedIn, filesOf, nameOf, textsOf, troublesIn, type LogFile } from './files'
import type { Trouble } from './texts'

const HOUR = 3_600_000
const DAY = 24 * HOUR
/** How many lines are shown before and after a finding. */
const AROUND = 3

export interface LogScan {
  /** The time of the last scan. */
  at: number
  /** All findings before this time have been resolved. */
  doneUntil: number
  /** Ids of the findings that the assistant has analysed. */
  analysed: Set<number>
  resolved: Set<number>
}

export const newLogScan = (beganAt: number): LogScan => ({
  at: beganAt - 9 * HOUR,
  doneUntil: beganAt - 3 * DAY,
  analysed: new Set(),
  resolved: new Set(),
})

/** Trouble in a log file that a scan has found. */
export interface Finding {
  id: number
  file: LogFile
  /** The line's number, counted from the first that was ever written. */
  line: number
  at: number
  trouble: Trouble
}

/** The findings of all scans, latest first. */
export const findingsOf = (world: World): Finding[] =>
  filesOf(world)
    .flatMap((file) =>
      [...troublesIn(world, file, world.logScan.at)].map(([line, trouble]) => ({
        id: file.id * 100_000_000 + line,
        file,
        line,
        trouble,
        at: file.from + line * file.every,
      })),
    )
    .sort((one, other) => other.at - one.at)

/** Scans all lines that were written since the last scan. Returns the number of new findings. */
export function scanLogs(world: World): number {
  const before = findingsOf(world).length
  world.logScan.at = world.now()
  return findingsOf(world).length - before
}

export const isResolved = ({ logScan }: World, { id, at }: Finding) =>
  at < logScan.doneUntil || logScan.resolved.has(id)

export function toLogError(world: World, finding: Finding): ScannedLogError {
  const { id, file, line, at, trouble } = finding
  const isAnalysed = at < world.logScan.doneUntil || world.logScan.analysed.has(id)
  return {
    id,
    severity: trouble.severity,
    error_content: trouble.text,
    file_name: nameOf(file),
    line_number: line - clearedIn(world, file) + 1,
    context_before: textsOf(world, file, line - AROUND, line).join('\n'),
    context_after: textsOf(world, file, line + 1, line + 1 + AROUND).join('\n'),
    ai_review: isAnalysed ? trouble.review : null,
    ai_fix_suggestion: isAnalysed ? trouble.fix : null,
    is_resolved: isResolved(world, finding),
    created_at: isoText(at),
  }
}

export function countsOf(world: World): LogErrorCounts {
  const findings = findingsOf(world)
  const count = (severity: string) => findings.filter(({ trouble }) => trouble.severity === severity).length
  return {
    total: findings.length,
    unresolved: findings.filter((finding) => !isResolved(world, finding)).length,
    critical: count('critical'),
    error: count('error'),
    warning: count('warning'),
  }
}
