import { computed, reactive, ref, shallowRef } from 'vue'
import { answerFields, remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { useKeptChoice } from '@/shared/forms/keptChoice'
import { useLoad, type Loaded } from '@/shared/loads/useLoad'
import type { LogFileEntry } from '@/types/logFile'
import { reasonOr } from '../answers'
import { tabsAfterList, withoutTab, type Tabs } from './logFiles'
import { lineCount, noWindow, readEnd, readWindow, type LogWindow } from './logWindow'

async function fetchFiles(): Promise<LogFileEntry[]> {
  const { files } = answerFields(await remoteCall('admin', 'adminLogFilesList'))
  return recordsOf(files).filter(({ size }) => Number(size) > 0)
}

/** Where a window of lines begins: after so many lines, or so late that it holds the last ones. */
type Start = number | 'end'

/** Loads the server's log files, and holds which are open in tabs and which lines of the shown one are on screen. */
export function useLogFiles(search: () => string) {
  const tabs = shallowRef<Tabs>({ open: [], shown: null })
  /** How many lines are read at once. */
  const size = ref(500)
  useKeptChoice('open log files', tabs)
  useKeptChoice('lines of log files', size)
  const isKept = tabs.value.open.length > 0
  let start: Start = 0
  /** Whether the files have been listed at least once. */
  const isKnown = ref(false)

  const list = useLoad(fetchFiles, {
    initial: [],
    immediate: false,
    report: 'notice',
    failureText: reasonOr('Failed to load log files'),
  })
  const files = list.data
  const fileAt = (path: string | null) => files.value.find((file) => file.path === path)
  const current = computed(() => fileAt(tabs.value.shown))
  const open = computed(() => tabs.value.open.flatMap((path) => fileAt(path) ?? []))

  const reading: Loaded<LogWindow> = useLoad(
    async ({ isWanted }) => {
      const file = current.value
      if (!file) return noWindow
      const wanted = { file: file.path, lines: size.value }
      if (start !== 'end') return readWindow({ ...wanted, offset: start })
      const known = file.totalLines ?? reading.data.value.offset + reading.data.value.lines.length
      return readEnd({ ...wanted, offset: Math.max(0, known - size.value) }, isWanted)
    },
    { initial: noWindow, immediate: false, report: 'notice', failureText: reasonOr('Failed to load log file') },
  )
  const window = reading.data

  /** Reads the place that is on screen, unless another is named. Tells whether its lines are shown now. */
  async function read(from: Start = window.value.offset): Promise<boolean> {
    start = from
    const path = tabs.value.shown
    const isRead = await reading.load()
    const { totalLines } = window.value
    if (isRead && totalLines !== undefined)
      files.value = files.value.map((file) => (file.path === path ? { ...file, totalLines } : file))
    // An answer that was overtaken by a newer request is no failure.
    if (!isRead && reading.failed.value) window.value = { ...window.value, lines: [] }
    return isRead
  }

  function show(next: Tabs): Promise<boolean> {
    if (next.shown !== tabs.value.shown) window.value = noWindow
    tabs.value = next
    return read(0)
  }

  async function load(): Promise<boolean> {
    if (!(await list.load())) return false
    const isFirst = !isKnown.value
    // On a screen that was made anew, the kept tabs count: somebody may have chosen another file since the search.
    const found = isFirst && isKept ? '' : search()
    const next = tabsAfterList(files.value, tabs.value, { isFirst, search: found })
    isKnown.value = true
    void show(next)
    return true
  }

  function close(path: string): void {
    const next = withoutTab(tabs.value, path)
    if (next.shown === tabs.value.shown) tabs.value = next
    else void show(next)
  }

  void load()
  return reactive({
    files,
    isKnown,
    loading: list.loading,
    failed: list.failed,
    load,
    open,
    current,
    show: (path: string) => show({ open: [...new Set([...tabs.value.open, path])], shown: path }),
    close,
    /** Shows no file until the next list has loaded. */
    leave: () => void show({ ...tabs.value, shown: null }),
    window,
    reading: reading.loading,
    unread: reading.failed,
    size,
    read,
    retry: () => read(start),
    resize(entered: unknown) {
      size.value = lineCount(entered)
      return read()
    },
  })
}

export type LogFiles = ReturnType<typeof useLogFiles>
