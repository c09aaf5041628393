import type { LogFileEntry, LogLines } from '@/types/logFile'
import { dayNumber, dayText, isoText, serverTimeText, startOfDay } from '../calendar'
import { pendingAt, workersAt } from '../operations/backlog'
import type { RunningProgram } from '../operations/operations'
import type { Duty } from '../operations/programs'
import { processPrefix } from '../operations/supervisor'
import { chance, pick } from '../random'
import { sizeText } from '../sizeText'
import type { World } from '../world'
import { stoppedAs, TROUBLES, USUAL, type Trouble } from './texts'

/** A log file. Its lines follow from the times at which they were written, and are kept nowhere. */
export interface LogFile {
  id: number
  /** The path below the folder of the logs. */
  place: string
  duty: Duty
  program?: RunningProgram
  isArchive: boolean
  /** The times of the first line and of the last possible one. */
  from: number
  until: number
  /** Milliseconds between two lines. */
  every: number
}

const FOLDER = '/srv/orvix/storage/logs/'
const DAYS = 5
const DAY = 86_400_000
const BYTES_A_LINE = 78
/** Milliseconds in which at most one thing goes wrong. In most such spans nothing does. */
const QUIET = DAY / 3

export function filesOf({ operations }: World): LogFile[] {
  const { beganAt, programs } = operations
  const today = dayNumber(beganAt)
  const app = { duty: 'jobs', from: startOfDay(today), until: Infinity, every: 3_000, isArchive: false } as const
  return [
    { ...app, place: 'app.log' },
    ...programs.map((program) => ({
      place: `workers/${processPrefix(program)}.log`,
      duty: program.duty,
      program,
      isArchive: false,
      from: startOfDay(today - DAYS),
      until: Infinity,
      every: program.duty === 'feed' ? 400 : 7_000,
    })),
    ...Array.from({ length: DAYS }, (_, ago) => today - ago - 1).map((day) => ({
      ...app,
      place: `archive/app-${dayText(day)}.log`,
      isArchive: true,
      from: startOfDay(day),
      until: startOfDay(day + 1) - 1,
    })),
  ].map((file, place) => ({ ...file, id: place + 1 }))
}

export const pathOf = ({ place }: LogFile) => FOLDER + place
export const nameOf = ({ place }: LogFile) => place.slice(place.lastIndexOf('/') + 1)

/** How many lines were ever written to the file by a moment, including those that were cleared since. */
const writtenIn = ({ from, until, every }: LogFile, at: number) =>
  Math.max(0, Math.floor((Math.min(at, until) - from) / every) + 1)
/** How many of the first lines were cleared. */
export const clearedIn = ({ clearedLines }: World, { id }: LogFile) => clearedLines.get(id) ?? 0

const linesIn = (world: World, file: LogFile) => writtenIn(file, world.now()) - clearedIn(world, file)
const writtenAt = ({ from, every }: LogFile, line: number) => from + line * every

export const clearFile = (world: World, file: LogFile) => world.clearedLines.set(file.id, writtenIn(file, world.now()))

/** The lines that tell of trouble or of a stop of the program, by their numbers. */
export function troublesIn(world: World, file: LogFile, until: number): Map<number, Trouble> {
  const size = Math.floor(QUIET / file.every)
  const last = writtenIn(file, until)
  const troubles = new Map<number, Trouble>()
  for (let first = 0; first < last; first += size) {
    const draw = (what: number) => chance(world.seed, file.id, first, what)
    if (draw(0) >= 0.35) continue
    const line = first + Math.floor(draw(1) * size)
    troubles.set(line, pick(draw(2), TROUBLES[file.duty]))
  }
  const { name = '', queue = '', spells = [] } = file.program ?? {}
  for (const { from, workers } of spells)
    if (!workers) troubles.set(Math.ceil((from - file.from) / file.every), stoppedAs(name, queue))
  const known = [...troubles].filter(([line]) => line < last && line >= clearedIn(world, file))
  return new Map(known.sort(([one], [other]) => one - other))
}

function usualText(world: World, { id, duty, program }: LogFile, line: number, at: number): string {
  if (program && !workersAt(program, at)) return `${pendingAt(world, program, at)} jobs wait in ${program.queue}`
  const draw = chance(world.seed, id, line)
  return `${pick(draw, USUAL[duty])} (${Math.round(4 + draw * 90)} ms)`
}

/** The lines from `from` to before `to`, counted from the first that was ever written. */
export function textsOf(world: World, file: LogFile, from: number, to: number): string[] {
  const troubles = troublesIn(world, file, world.now())
  const first = Math.max(from, clearedIn(world, file))
  const last = Math.min(to, writtenIn(file, world.now()))
  return Array.from({ length: Math.max(0, last - first) }, (_, place) => {
    const line = first + place
    const at = writtenAt(file, line)
    const { severity = 'info', text = usualText(world, file, line, at) } = troubles.get(line) ?? {}
    return `[${isoText(at).slice(0, 23).replace('T', ' ')}] ${severity.toUpperCase()}: ${text}`
  })
}

export function toEntry(world: World, file: LogFile): LogFileEntry {
  const totalLines = linesIn(world, file)
  const last = Math.max(0, writtenIn(file, world.now()) - 1)
  return {
    path: pathOf(file),
    name: nameOf(file),
    relativePath: file.place,
    size: totalLines * BYTES_A_LINE,
    sizeFormatted: sizeText(totalLines * BYTES_A_LINE),
    totalLines,
    modifiedFormatted: serverTimeText(writtenAt(file, last)),
  }
}

export function readLines(world: World, file: LogFile, offset: number, count: number): LogLines {
  const first = clearedIn(world, file) + offset
  const lines = textsOf(world, file, first, first + count)
  const totalLines = linesIn(world, file)
  return { lines, offset, hasMore: offset + lines.length < totalLines, totalLines }
}
