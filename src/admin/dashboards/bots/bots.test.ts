import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import type { Bot } from '@/types/bot'
import { fakeService, Refusal } from '@/testing/fakeService'
import { outcomeChart, spikeChart, trendChart } from './charts'
import { healthTiles, typeCards } from './metrics'
import { groupByBotType, rankBots } from './ranking'
import { useFleetFigures } from './useFleetFigures'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue())

const bot = (id: number, netProfitAndLoss: number | string, more: Partial<Bot> = {}): Bot => ({
  id,
  netProfitAndLoss,
  tradeCount: 1,
  ...more,
})
const ids = (bots: readonly Bot[]) => bots.map(({ id }) => id)

it('ranks the bots that have traded, from both ends', () => {
  const few = rankBots([bot(1, 5), bot(2, '90'), bot(3, -1), bot(4, 200, { tradeCount: 0 }), bot(5, 5)])
  expect([ids(few.top), ids(few.worst)]).toEqual([
    [2, 1, 5, 3],
    [3, 5, 1, 2],
  ])
  const many = rankBots(Array.from({ length: 20 }, (_, place) => bot(place, place)))
  expect([ids(many.top), ids(many.worst)]).toEqual([
    [19, 18, 17, 16, 15, 14, 13, 12],
    [0, 1, 2, 3, 4, 5, 6, 7],
  ])
})

it('groups the bots by type, and shows no result for a type that comes to zero', () => {
  const groups = groupByBotType([
    bot(1, '5', { botTypeName: 'Sensex' }),
    bot(2, 1),
    bot(3, -5, { botTypeName: 'Sensex', tradeCount: 0 }),
  ])
  expect(typeCards(groups)).toEqual([
    { label: 'Sensex', value: '2 bots', lines: [] },
    { label: 'Unknown', value: '1 bots', lines: [[{ text: '+₹1', tone: 'profit' }]] },
  ])
})

it('draws a day with a loss below zero, and leaves charts without figures empty', () => {
  const day = { date: '', dayName: '', dateFormatted: '', loss: -90 }
  expect(
    trendChart([
      { ...day, profit: 40, net: '-50' },
      { ...day, profit: 40 },
    ]).series[0]?.data,
  ).toEqual([-50, 40])
  const buckets = [{ label: '9:15 am', positive: 0, negative: 0 }]
  expect(spikeChart({ buckets, totals: { total: 0 } }).series).toEqual([])
  expect(outcomeChart({ totalTrades: 3, profitTrades: 0 }).series).toEqual([])
})

it("shows dashes instead of zeros while today's report is missing", () => {
  const tiles = healthTiles(
    { botBreakdown: { totalBotsAll: 0, safeModeExcludedBots: 2 } },
    { data: null, failed: 'Lost' },
  )
  expect(tiles.map(({ value }) => value)).toEqual(['0', '—', '—', '0', '0', '—'])
  expect(tiles[3]?.lines?.[0]).toContain('2 excluded')
})

async function open(answers: Record<string, unknown>) {
  const sent = fakeService(({ body }) => {
    const method = isRecord(body) ? String(body.method) : ''
    return answers[method] ?? { data: {} }
  })
  let fleet!: ReturnType<typeof useFleetFigures>
  const setup = () => {
    fleet = useFleetFigures()
    return () => null
  }
  mount({ setup })
  await flushPromises()
  return { fleet, answers, asked: () => sent.splice(0).map(({ body }) => body) }
}

const rows = [{ dateFormatted: '1 Mar' }]

it.each([[{ data: rows }], [{ data: { reports: rows } }], [{ reports: rows }], [{ data: { data: rows } }]])(
  'finds the days in the answer %j',
  async (dailyReports) => {
    const { fleet } = await open({ dailyReports })
    expect(fleet.daily.data).toEqual(rows)
  },
)

it('loads the present period again when it is chosen again, and drops its days when another period fails', async () => {
  const { fleet, answers, asked } = await open({ dailyReports: { data: rows } })
  asked()
  fleet.chooseDays(14)
  await flushPromises()
  expect(asked()).toEqual([{ method: 'dailyReports', data: { days: 14 } }])
  answers.dailyReports = { data: { reports: null } }
  fleet.chooseDays(14)
  await flushPromises()
  expect(fleet.daily.data).toEqual(rows)
  expect(Boolean(fleet.daily.failed)).toBe(true)
  fleet.chooseDays(30)
  await flushPromises()
  expect(fleet.daily.data).toBeNull()
})

it("asks for today's bots after all bots, and not when those fail", async () => {
  const { fleet, answers, asked } = await open({ botList: { data: [bot(1, 4)] } })
  const isList = (body: unknown) => isRecord(body) && body.method === 'botList'
  expect(asked().filter(isList)).toEqual([
    { method: 'botList', perPage: 200 },
    { method: 'botList', perPage: 200, for: 'today' },
  ])
  expect(fleet.todaysRanking.data?.top).toHaveLength(1)
  answers.botList = new Refusal(500)
  await fleet.refresh()
  expect(asked().filter(isList)).toHaveLength(1)
  expect(fleet.bots.data).toHaveLength(1)
})
