import type { AdminLogFileMethods } from '@/types/remote/admin/logFiles'
import type { Call } from '../http/context'
import { notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { clearFile, filesOf, nameOf, pathOf, readLines, toEntry, type LogFile } from '../world/logs/files'
import { countsOf, findingsOf, isResolved, scanLogs, toLogError, type Finding } from '../world/logs/scan'
import { pageOf, selected } from './lists'
import { staffOnly } from './staffOnly'

const MOST_LINES = 5_000

function fileIn({ world, args }: Call): LogFile {
  const file = filesOf(world).find((file) => pathOf(file) === args.text('file'))
  if (!file) throw notFound('Log file')
  return file
}

function clearAll({ world }: Call, isWanted: (file: LogFile) => boolean) {
  const files = filesOf(world).filter((file) => isWanted(file) && toEntry(world, file).size)
  for (const file of files) clearFile(world, file)
  return { data: { success: true, clearedCount: files.length } }
}

function adminLogErrorsList({ world, args }: Call) {
  const found = selected(findingsOf(world), args, {
    searched: ({ trouble, file }) => [trouble.text, nameOf(file)],
    filters: {
      severity: ({ trouble }, value) => trouble.severity === value,
      resolved: (finding, value) => String(isResolved(world, finding)) === value,
    },
  })
  const { data, meta } = pageOf(found, args, 100)
  return { data: { data: data.map((finding) => toLogError(world, finding)), meta, counts: countsOf(world) } }
}

function adminLogErrorsScan({ world }: Call) {
  const count = scanLogs(world)
  return { data: { success: true, message: `Scan completed: ${count} new ${count === 1 ? 'issue' : 'issues'} found` } }
}

/** Marks the named finding and answers with its present record. */
const marking = (mark: 'analysed' | 'resolved') => (call: Call) => {
  const { world, args } = call
  const finding: Finding | undefined = findingsOf(world).find(({ id }) => id === args.number('id'))
  if (!finding) return { data: { success: false, error: 'This finding is gone: its file was cleared' } }
  world.logScan[mark].add(finding.id)
  return { data: { success: true, error: toLogError(world, finding) } }
}

export const adminLogFiles: Serves<'admin', keyof AdminLogFileMethods> = staffOnly({
  adminLogFilesList: {
    flat: ({ world }: Call) => ({ data: { files: filesOf(world).map((file) => toEntry(world, file)) } }),
  },
  adminLogFileRead: {
    flat(call: Call) {
      const { world, args } = call
      const count = Math.min(MOST_LINES, Math.max(1, args.number('lines') ?? 0))
      return { data: readLines(world, fileIn(call), Math.max(0, args.number('offset') ?? 0), count) }
    },
  },
  adminLogFileClear: {
    flat(call: Call) {
      clearFile(call.world, fileIn(call))
      return { data: { success: true } }
    },
  },
  adminLogFilesClearAll: { flat: (call: Call) => clearAll(call, ({ isArchive }) => !isArchive) },
  adminLogArchivesClearAll: { flat: (call: Call) => clearAll(call, ({ isArchive }) => isArchive) },
  adminLogErrorsList: { flat: adminLogErrorsList },
  adminLogErrorsScan: { flat: adminLogErrorsScan },
  adminLogErrorAnalyze: { nested: marking('analysed') },
  adminLogErrorResolve: { nested: marking('resolved') },
})
