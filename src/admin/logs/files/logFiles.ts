import type { LogFileEntry } from '@/types/logFile'

/** Whether a file lies in a folder below that of the logs. */
export const isInFolder = ({ name, relativePath }: LogFileEntry) => Boolean(relativePath) && relativePath !== name

/** The file's folder below that of the logs. Empty for a file that isn't in one. */
export const folderOf = (file: LogFileEntry) =>
  isInFolder(file) ? (file.relativePath?.replace(file.name, '').replace(/\/$/, '') ?? '') : ''

/** Finds the files whose name or path holds the text. */
function found(files: readonly LogFileEntry[], text: string): LogFileEntry[] {
  const wanted = text.toLowerCase()
  return files.filter((file) => [file.name, file.relativePath].some((own) => own?.toLowerCase().includes(wanted)))
}

/** The paths of the open files, and of the file that is shown. */
export interface Tabs {
  open: readonly string[]
  shown: string | null
}

/**
 * Tells what is open once the files have been listed: what was open before and still exists. If that is nothing, the
 * first list opens its first file. Files that the address searches for are added, and the first of them is shown.
 */
export function tabsAfterList(
  files: readonly LogFileEntry[],
  before: Tabs,
  { isFirst = false, search = '' } = {},
): Tabs {
  const paths = files.map(({ path }) => path)
  const kept = before.open.filter((path) => paths.includes(path))
  const open = kept.length || !isFirst ? kept : paths.slice(0, 1)
  const matches = search.trim() ? found(files, search).map(({ path }) => path) : []
  const shown = before.shown !== null && open.includes(before.shown) ? before.shown : (open[0] ?? null)
  return { open: [...new Set([...open, ...matches])], shown: matches[0] ?? shown }
}

/** Closes a tab. If its file was shown, the tab that takes its place is shown. */
export function withoutTab({ open, shown }: Tabs, path: string): Tabs {
  const rest = open.filter((one) => one !== path)
  if (shown !== path) return { open: rest, shown }
  const next = rest[open.indexOf(path)] ?? rest.at(-1)
  return { open: rest, shown: next ?? null }
}
