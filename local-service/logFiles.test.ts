import { afterEach, beforeEach, expect, it } from 'vitest'
import type { LogErrorCounts, LogFileEntry, LogLines, ScannedLogError } from '@/types/logFile'
import type { PlatformFile } from '@/types/platformFile'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string
beforeEach(async () => {
  running = await startService()
  token = running.tokenOf('Administrator')
})
afterEach(() => running.stop())

const ask = async <Answer>(method: string, args: object = {}) =>
  (await running.call<{ data: Answer }>(token, 'admin', method, args)).body.data
const listed = async () => (await ask<{ files: LogFileEntry[] }>('adminLogFilesList')).files
const named = async (text: string) => (await listed()).find(({ name }) => name.includes(text))
const read = (file: string | undefined, offset: number, lines: number) =>
  ask<LogLines & { lines: string[] }>('adminLogFileRead', { file, offset, lines })

it('reads any part of a file with a million lines, and empties the file', async () => {
  const feed = await named('market-feed')
  expect(feed?.totalLines).toBeGreaterThan(1_000_000)
  const end = Number(feed?.totalLines) - 3
  const last = await read(feed?.path, end, 10)
  expect(last).toMatchObject({ offset: end, hasMore: false, totalLines: feed?.totalLines })
  expect(last.lines).toHaveLength(3)
  const [former] = (await read(feed?.path, end - 1, 2)).lines.slice(1)
  expect(former).toBe(last.lines[0])

  await ask('adminLogFileClear', { file: feed?.path })
  expect(await named('market-feed')).toMatchObject({ size: 0 })
  running.pass(1)
  expect((await read(feed?.path, 0, 50)).lines).toHaveLength(2)
  expect(await ask('adminLogArchivesClearAll')).toEqual({ success: true, clearedCount: 5 })
})

interface Errors {
  data: ScannedLogError[]
  counts: LogErrorCounts
}
const errors = (filters: object = {}) => ask<Errors>('adminLogErrorsList', { page: 1, per_page: 100, ...filters })

it('finds the line at which a program was stopped, once the logs are scanned', async () => {
  await running.send('POST', '/api/v1/admin/supervisor/programs/worker-child-open/stop', token, {
    force: true,
    reason: 'Test',
  })
  running.pass(60)
  const before = (await errors()).counts
  await ask('adminLogErrorsScan')
  const { data, counts } = await errors({ severity: 'critical', resolved: 'false' })
  expect(counts.total).toBeGreaterThan(before.total)
  const [stop] = data
  expect(stop).toMatchObject({ file_name: 'worker-child-open.log', ai_review: null })

  const line = Number(stop?.line_number) - 1
  const { lines } = await read((await named('child-open'))?.path, line - 1, 3)
  expect(lines[0]).toBe(stop?.context_before?.split('\n').at(-1))
  expect(lines[1]).toContain(stop?.error_content)
  expect(lines[2]).toContain('jobs wait in childOpenQueue')

  const { error } = await ask<{ error: ScannedLogError }>('adminLogErrorResolve', { data: { id: stop?.id } })
  expect(error).toMatchObject({ id: stop?.id, is_resolved: true })
  expect((await errors()).counts.unresolved).toBe(counts.unresolved - 1)
})

it('keeps uploaded files, and hands them out as attachments to a browser that staff are signed in with', async () => {
  const address = `http://${running.host}/api/v1/admin/platform-files`
  const body = new FormData()
  body.append('file', new File(['<script>1</script>'], 'ünïcode.html', { type: 'text/html' }))
  const answer = await fetch(address, { method: 'POST', headers: { authorization: `Bearer ${token}` }, body })
  const { data } = (await answer.json()) as { data: PlatformFile }
  expect(data).toMatchObject({ original_filename: 'ünïcode.html', size_for_humans: '18 B' })

  const download = (cookie: string, path = `/${data.id}/download`, referer = address) =>
    fetch(address + path, { headers: { cookie, referer } })
  const cookie = answer.headers.get('set-cookie')?.split(';')[0] ?? ''
  const file = await download(cookie)
  expect(file.headers.get('content-disposition')).toBe("attachment; filename*=UTF-8''%C3%BCn%C3%AFcode.html")
  expect(file.headers.get('content-type')).toBe('application/octet-stream')
  expect(await file.text()).toBe('<script>1</script>')
  const fromElsewhere = await download(cookie, undefined, 'https://elsewhere.example/')
  for (const refused of [await download(''), await download(cookie, ''), fromElsewhere]) {
    expect(refused.status).toBe(401)
    await refused.text()
  }
})
