import { afterEach, beforeEach, expect, it } from 'vitest'
import type { OpenSessionRun, TradeAnalysis } from '@/types/analyses'
import { startService, type RunningService } from './runningService'
import { isOpen } from './world/figures'

let running: RunningService
beforeEach(async () => (running = await startService()))
afterEach(() => running.stop())

const send = <Answer>(verb: string, path: string, body?: object) =>
  running.send<Answer>(verb, `/api/v1/admin/${path}`, running.tokenOf('Administrator'), body)
const list = async <Row>(kind: string) => (await send<{ data: Row[] }>('GET', kind)).body.data

it('keeps the advice on open trades, however these trades go on', async () => {
  const open = [...running.service.world.positions.values()].filter(isOpen)
  const bot_ids = [...new Set(open.map(({ bot }) => bot.id))].join()
  expect(await send('POST', 'trade-ai-analysis/run', { data: { bot_ids } })).toMatchObject({ status: 200 })
  running.pass(20)
  const [told] = await list<TradeAnalysis>('trade-ai-analysis')
  expect(told?.result_data?.formatted?.recommendations?.length).toBeGreaterThan(3)
  running.pass(1800)
  expect(await list('trade-ai-analysis')).toEqual([told])
})

it('analyses the present session where no day is named', async () => {
  const before = await list<OpenSessionRun>('open-session-analysis')
  expect(await send('POST', 'open-session-analysis/run', { data: { date: '' } })).toMatchObject({ status: 200 })
  const [newest] = await list<OpenSessionRun>('open-session-analysis')
  expect(newest).toMatchObject({ status: 'pending', session_date: before[0]?.session_date })
})
