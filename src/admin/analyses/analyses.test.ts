import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { OpenSessionRun, ReportCheck } from '@/types/analyses'
import { formatRunTime } from '@/shared/formats/times'
import { costTexts } from './formats'
import { sessionsOf } from './open-session/sessions'
import ReportCheckCard from './report-check/ReportCheckCard.vue'
import { resultText, verdictTone } from './report-check/verdicts'

it.each([
  [999, '999ms'],
  [59_999, '60.0s'],
  [60_000, '1m 0s'],
  [125_400, '2m 5s'],
])('writes a run of %i ms as %s', (ms, text) => {
  expect(formatRunTime(ms)).toBe(text)
})

it('leaves out amounts that are unknown or zero', () => {
  const run = { status: 'completed', time_consumed_ms: '1500', token_consumed: 12, cost: 0 }
  expect(costTexts(run, String)).toEqual(['1.5s', '12 tokens'])
  expect(costTexts({ status: 'completed', cost: 0.0000004 }, String)).toEqual(['$0.000000'])
})

const run = (status: string, rest: Partial<OpenSessionRun> = {}): OpenSessionRun => ({
  session_date: '2026-01-05',
  status,
  ...rest,
})

it.each([
  [['failed', 'completed'], 'completed'],
  [['pending', 'processing'], 'processing'],
  [['failed', 'failed'], 'failed'],
  [['failed', 'pending'], 'pending'],
  [['unheard of'], 'pending'],
])('gives a day with runs that are %j the status "%s"', (statuses, status) => {
  expect(sessionsOf(statuses.map((one) => run(one)))).toMatchObject([{ status }])
})

it('shows of a day what its completed run says, with the best market first', () => {
  const market = (name: string, rank?: number) => ({ key: 'sensex' as const, name, rank })
  const [session] = sessionsOf([
    run('failed', { model: 'first' }),
    run('completed', { model: 'second', market_data: [market('Without'), market('Zero', 0), market('Two', 2)] }),
    run('completed', { session_date: '2026-01-04' }),
  ])
  expect(session?.main.model).toBe('second')
  expect(session?.markets.map(({ name }) => name)).toEqual(['Two', 'Without', 'Zero'])
})

const checked = (found: boolean, passed: boolean, isProfit: boolean, isLoss: boolean): ReportCheck => ({
  id: 1,
  isProfit,
  isLoss,
  aiReport: { found },
  check: { passed, isSameType: passed, isInRange: passed },
})

it.each([
  [checked(false, true, true, false), 'neutral'],
  [checked(true, true, true, true), 'profit'],
  [checked(true, true, false, true), 'loss'],
  [checked(true, true, false, false), undefined],
  [checked(true, false, true, false), 'warn'],
  [checked(true, false, false, true), 'neutral'],
  [checked(true, false, false, false), undefined],
])('colours %j %s', (row, tone) => {
  expect(verdictTone(row)).toBe(tone)
})

it.each([
  [1234.5, '+1,234.5'],
  [-250, '-250'],
  [0, '0'],
  ['none', '—'],
])('writes a result of %s as %s', (pnl, text) => {
  expect(resultText(pnl)).toBe(text)
})

it('shows a trade that was never checked, with dashes for what is missing', () => {
  const row: ReportCheck = { id: 7, isProfit: true, isLoss: false, aiReport: null, check: null }
  const global = { stubs: { NoticeBar: { template: '<p><slot /></p>' }, QIcon: true } }
  const card = mount(ReportCheckCard, { props: { row }, global })
  expect(card.findAll('dd').map((one) => one.text())).toEqual(['—', '—', '—', '—', '— – —'])
  expect(card.text()).toContain('No AI report for session —')
})
