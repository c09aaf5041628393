import { answerFields, remoteCall } from '@/app/remoteCall'
import { rowsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'

/** The lines of a file that are shown together. */
export interface LogWindow {
  lines: readonly string[]
  /** How many lines of the file come before these. */
  offset: number
  hasMore: boolean
  /** How many lines the file has, where the service tells it. */
  totalLines?: number
}

export const noWindow: LogWindow = { lines: [], offset: 0, hasMore: false }

export const LEAST_LINES = 50
export const MOST_LINES = 5000
export const lineCount = (entered: unknown) =>
  Math.round(Math.min(MOST_LINES, Math.max(LEAST_LINES, toNumber(entered))))

interface Wanted {
  file: string
  lines: number
  offset: number
}

async function read(wanted: Wanted): Promise<LogWindow> {
  const answer = answerFields(await remoteCall('admin', 'adminLogFileRead', wanted))
  const { lines, offset, hasMore = false, totalLines } = answer
  return { lines: rowsOf(lines), offset: toNumber(offset), hasMore, totalLines: totalLines ?? undefined }
}

const endOf = ({ offset, lines }: LogWindow) => offset + lines.length

/** Reads lines of a file. If the file has become shorter than the place asked for, its last lines are read instead. */
export async function readWindow(wanted: Wanted): Promise<LogWindow> {
  const window = await read(wanted)
  const { totalLines = 0, lines } = window
  const isBeyond = !lines.length && totalLines > 0 && totalLines <= wanted.offset
  return isBeyond ? read({ ...wanted, offset: Math.max(0, totalLines - wanted.lines) }) : window
}

/**
 * Reads the last lines of a file. The file may grow meanwhile, so the window moves on until it holds all lines that
 * existed when the service first answered. Where the service doesn't count the lines, it moves on until none are left.
 */
export async function readEnd(wanted: Wanted, isWanted: () => boolean): Promise<LogWindow> {
  let window = await readWindow(wanted)
  const end = window.totalLines ?? Infinity
  while (window.hasMore && endOf(window) < end && isWanted()) {
    const next = await read({ ...wanted, lines: MOST_LINES, offset: endOf(window) })
    if (!next.lines.length) break
    const lines = [...window.lines, ...next.lines].slice(-wanted.lines)
    window = { ...next, lines, offset: endOf(next) - lines.length }
  }
  return window
}
