import { expect, it } from 'vitest'
import type { LogFileEntry } from '@/types/logFile'
import { folderOf, tabsAfterList, withoutTab, type Tabs } from './logFiles'

const file = (relativePath: string): LogFileEntry => ({
  path: `/logs/${relativePath}`,
  relativePath,
  name: relativePath.split('/').at(-1) ?? '',
  size: 1,
  sizeFormatted: '1 B',
  modifiedFormatted: '',
})
const FILES = ['app.log', 'workers/open.log', 'workers/close.log', 'old/2026/open.log'].map(file)
const paths = (...places: number[]) => places.map((place) => FILES[place]?.path ?? '/logs/gone.log')
const tabs = (open: number[], shown: number | null): Tabs => ({
  open: paths(...open),
  shown: shown === null ? null : (paths(shown)[0] ?? null),
})

it.each<[string, Tabs, { isFirst?: boolean; search?: string }, Tabs]>([
  ['the first file at first', tabs([], null), { isFirst: true }, tabs([0], 0)],
  ['no file in later lists', tabs([], null), {}, tabs([], null)],
  ['the same tabs as before', tabs([2, 0], 0), {}, tabs([2, 0], 0)],
  ['the first remaining tab when the shown file is gone', tabs([9, 2, 0], 9), {}, tabs([2, 0], 2)],
  ['all that fit a search, and shows the first', tabs([2], 2), { search: 'OPEN' }, tabs([2, 1, 3], 1)],
  ['the first file, and then what fits a search', tabs([], null), { isFirst: true, search: 'close' }, tabs([0, 2], 2)],
  ['no other file when nothing fits the search', tabs([2], 2), { search: 'none' }, tabs([2], 2)],
  ['no other file for a blank search', tabs([2], 2), { search: '  ' }, tabs([2], 2)],
])('opens %s', (_, before, context, after) => {
  expect(tabsAfterList(FILES, before, context)).toEqual(after)
})

it('shows the tab that takes the place of a closed one', () => {
  const close = (open: number[], shown: number, closed: number) => withoutTab(tabs(open, shown), paths(closed)[0] ?? '')
  expect(close([0, 1, 2], 1, 1)).toEqual(tabs([0, 2], 2))
  expect(close([0, 1, 2], 2, 2)).toEqual(tabs([0, 1], 1))
  expect(close([0, 1, 2], 0, 1)).toEqual(tabs([0, 2], 0))
  expect(close([1], 1, 1)).toEqual(tabs([], null))
})

it('tells the folder of a file', () => {
  expect(FILES.map(folderOf)).toEqual(['', 'workers', 'workers', 'old/2026'])
})
