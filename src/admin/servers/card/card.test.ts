import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useAppStore } from '@/stores/appStore'
import { fakeService } from '@/testing/fakeService'
import type { ProviderCost, ServerHealth } from '@/types/cloudServer'
import { costDifference, costFacts, healthFacts } from './facts'
import { ORDER_MANAGERS, TRADER_MANAGERS } from './kinds'
import { momentOf, readNow } from './readings'

const now = Date.parse('2026-03-10T06:00:00Z')
const ago = (seconds: number) => new Date(now - seconds * 1000).toISOString()

it.each([
  [0, true, '0s ago', true, 'Online now'],
  [59, true, '59s ago', true, 'Online now'],
  [60, true, '1m ago', false, '1m ago'],
  [61, false, '1m ago', false, '1m ago'],
  [3599, false, '59m ago', false, '59m ago'],
  [90_000, false, '1d ago', false, new Date(now - 90_000_000).toLocaleString()],
])(
  'tells whether a machine that was seen %i seconds ago is online',
  (seconds, isOnline, age, isTrading, tradingAge) => {
    const time = ago(seconds)
    expect(ORDER_MANAGERS.isOnline(time, now)).toEqual(isOnline)
    expect(ORDER_MANAGERS.ageText(time, now)).toEqual(age)
    expect(TRADER_MANAGERS.isOnline(time, now)).toEqual(isTrading)
    expect(TRADER_MANAGERS.ageText(time, now)).toEqual(tradingAge)
  },
)

it('takes a machine that was never seen as offline', () => {
  expect([ORDER_MANAGERS, TRADER_MANAGERS].map((kind) => kind.isOnline(null, now))).toEqual([false, false])
  expect(TRADER_MANAGERS.ageText(null, now)).toBe('Never')
})

it('takes no silent machine for online on a device whose clock is slow', async () => {
  setActivePinia(createPinia())
  const minutesAhead = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString()
  fakeService(() => ({ data: { serverTime: minutesAhead(7) } }))
  const manager = readNow({ last_seen_at: minutesAhead(2) })
  await useAppStore().fetchAppStatus()
  expect(ORDER_MANAGERS.ageText(manager.last_seen_at, momentOf(manager))).toMatch(/^[45]m ago$/)
})

it.each<[ServerHealth, string, string | number, string?]>([
  [{ cpu_percent: 49.96 }, 'CPU', '50.0%', 'profit'],
  [{ cpu_percent: '50' }, 'CPU', '50.0%', 'warn'],
  [{ cpu_percent: 80 }, 'CPU', '80.0%', 'loss'],
  [{ cpu_percent: 0 }, 'CPU', '0.0%', 'neutral'],
  [{ memory_used_mb: 1023.6, memory_total_mb: 1024 }, 'RAM', '1024 MB / 1.0 GB'],
  [{ memory_total_mb: 2048 }, 'RAM', '— / 2.0 GB'],
  [{ load_1m: 0.25, load_15m: 1 }, 'Load', '0.3 / — / 1.0'],
  [{ uptime_seconds: 59 }, 'Uptime', '0m'],
  [{ uptime_seconds: 7_260 }, 'Uptime', '2h 1m'],
  [{ uptime_seconds: 86_400 }, 'Uptime', '1d 0h'],
  [{ uptime_seconds: 0 }, 'Uptime', '—'],
  [{}, 'Bots', 0],
  [{}, 'Go', '—'],
])('writes %j as %s %s', (health, label, value, tone) => {
  const fact = healthFacts(health, TRADER_MANAGERS).find((one) => one.label === label)
  expect(fact).toMatchObject({ value, ...(tone && { tone }) })
})

it.each<[ProviderCost, string, string, string]>([
  [{ cost_diff_mtd: '1.5', cost_diff_mtd_pct: 12.5 }, 'trending_up', '+$1.50 (+12.5%)', 'loss'],
  [{ cost_diff_mtd: -3, cost_diff_mtd_pct: '-3' }, 'trending_down', '$-3.00 (-3.0%)', 'profit'],
  [{ cost_diff_mtd: 0, cost_diff_mtd_pct: 0 }, 'check', '+$0.00', 'neutral'],
  [{ cost_diff_mtd: null }, 'remove', '—', 'neutral'],
])('tells how far a bill like %j is from the expected one', (cost, icon, text, tone) => {
  expect(costDifference(cost)).toEqual({ icon, text, tone })
  expect(costFacts({ ...cost, actual_mtd_cost: '12.5' })[1]).toEqual({ label: 'MTD', value: '$12.50', tone })
})
