import type { LogFileEntry } from '@/types/logFile'

/** Whether it stands elsewhere than in the folder of the logs itself. */
export const isInFolder = ({ name, relativePath }: LogFileEntry) => Boolean(relativePath) && relativePath !== name

/** The folder below that of the logs. */
export const folderOf = (file: LogFileEntry) =>
  isInFolder(file) ? (file.relativePath?.replace(file.name, '').replace(/\/$/, '') ?? '') : ''

/** The files whose name or place holds the text. */
function found(files: readonly LogFileEntry[], text: string): LogFileEntry[] {
  const wanted = text.toLowerCase()
  return files.filter((file) => [file.name, file.relativePath].some((own) => own?.toLowerCase().includes(wanted)))
}

/** The files that are open, by their paths, and the one that is shown. */
export interface Tabs {
  open: readonly string[]
  shown: string | null
}

/**
 * What is open once the files have been listed: what was and still exists. What the address searches for comes on top
 * and is shown. Without either, the first list opens its first file.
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

/** Without this tab. When it was shown, the one that takes its place is. */
export function withoutTab({ open, shown }: Tabs, path: string): Tabs {
  const rest = open.filter((one) => one !== path)
  return { open: rest, shown: shown === path ? (rest[open.indexOf(path)] ?? rest.at(-1) ?? null) : shown }
}
