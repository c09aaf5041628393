/*
 * Checks the texts, tones and icons derived from a bot by comparing them with results written out
 * in full. One table runs functions that take a bot, a second runs the two amount formatters on
 * bare values, and a separate test picks single fields out of the extremes. Rows share no changing
 * state, so their order is free. Each bot holds few fields, which puts the fallbacks for absent
 * ones to the test as well.
 */
import { expect, it } from 'vitest'
import type { Bot } from '@/types/bot'
import {
  compactAmount,
  compactFigure,
  extremesOf,
  isInSafeMode,
  marketNames,
  overallOf,
  periodText,
  resultOf,
  safeModeTag,
  todayOf,
} from './botFigures'

/**
 * This moment is 09:05 in UTC, yet the rows expect 02:35 pm, so they pass only while times are
 * written in the +05:30 zone.
 */
const at = '2026-01-05T14:35:00+05:30'

// Rows hold a title, the function, the bot's fields and the result. Decoy values show which source
// wins: with 5 of 8 trades won, the rate is 62.5% and graded profit (60 or more), while the ratio
// of 49 only picks the icon, which changes at 50. Without `todayProfitTrades` the ratio gives the
// rate too.
it.each<[string, (bot: Bot) => unknown, Partial<Bot>, unknown]>([
  ['safe mode: the plain flag wins', isInSafeMode, { isInSafeMode: false, hasPauseNewLotAdd: false }, false],
  ['safe mode: no lots may be added', isInSafeMode, { hasPauseNewLotAdd: false }, true],
  ['safe mode: lots may be added', isInSafeMode, { hasPauseNewLotAdd: true }, false],

  ['no tag on an inactive bot', safeModeTag, { status: false, isInSafeMode: true }, null],
  [
    'target reached',
    safeModeTag,
    { status: true, isInSafeMode: true, safeModeConversionType: 'safeMode', safeModeActivatedAt: at },
    {
      icon: 'emoji_events',
      text: 'Target Achieved · 5 Jan, 02:35 pm',
      hint: 'Profit target hit on 5 Jan 2026, 02:35 pm',
    },
  ],
  [
    'loss limit, at an unreadable time',
    safeModeTag,
    { status: true, isInSafeMode: true, safeModeConversionType: 'safeModeLoss', safeModeActivatedAt: 'lately' },
    { icon: 'shield', text: 'Loss Limit Hit', hint: null },
  ],

  [
    'markets in their order, unknown ones dropped',
    marketNames,
    { enableMarkets: ' ,nifty_50, ,sensex,moon' },
    'N50 · SX',
  ],
  ['no markets', marketNames, {}, ''],

  ['no period', periodText, {}, 'Overall'],
  ['named period', periodText, { dataPeriodLabel: 'Yesterday' }, 'Yesterday'],
  ['period without an end', periodText, { dataPeriodFrom: '1 Jan', dataPeriodDays: 3 }, '1 Jan'],
  [
    'whole period',
    periodText,
    { dataPeriodFrom: '1 Jan', dataPeriodTo: '3 Jan', dataPeriodDays: 3 },
    '1 Jan – 3 Jan (3 days)',
  ],

  [
    'nothing gained or lost',
    resultOf,
    { netProfitAndLossInPercentage: 'n/a', dataPeriodLabel: 'Today' },
    {
      tone: 'warn',
      isGain: true,
      label: 'TODAY P&L',
      value: '₹0.00',
      peak: null,
      invested: '0.00%',
      spoken: 'Net P and L as percentage of invested capital: 0.00%',
    },
  ],
  [
    'a loss told in texts',
    resultOf,
    {
      netProfitAndLoss: '-1234567.891',
      netProfitAndLossInPercentage: '-3.456',
      todayPeakBudget: '5000',
      pnlPercentageOnPeakBudget: -8,
      dataPeriodLabel: 'yesterday',
    },
    {
      tone: 'loss',
      isGain: false,
      label: 'YESTERDAY P&L',
      value: '-₹12,34,567.89',
      peak: '-8.00%',
      invested: '-3.46%',
      spoken: 'Net P and L: -8.00% on peak budget, -3.46% on invested capital',
    },
  ],

  ['no trades today', todayOf, { safeStats: { todayTrades: 0 }, tradeCount: 4 }, null],
  [
    'today, as the statistics tell it',
    todayOf,
    {
      safeStats: { todayTrades: 8, todayProfitTrades: 5, todayLossTrades: 3, todayInvest: 150_000 },
      totalInvest: 1,
      tradeProfitAndLossRation: 49,
      openTradeCount: 3,
      openProfitTradeCount: 0,
      openLossTradeCount: 3,
    },
    {
      peakBudget: null,
      invested: '1.5L',
      winRate: { text: '62.5%', tone: 'profit' },
      winIcon: 'percent',
      trades: 8,
      openTrades: 3,
      wins: 5,
      losses: 3,
      open: { text: '0.0%', tone: 'loss', wins: '—', losses: '3 open' },
    },
  ],
  [
    'today, as far as the statistics go',
    todayOf,
    { safeStats: { todayTrades: 2 }, totalInvest: 999, tradeProfitAndLossRation: 50, profitTradeCount: 1 },
    {
      peakBudget: null,
      invested: '999',
      winRate: { text: '50.0%', tone: 'warn' },
      winIcon: 'emoji_events',
      trades: 2,
      openTrades: 0,
      wins: 1,
      losses: 0,
      open: null,
    },
  ],

  ['no statistics', overallOf, {}, null],
  [
    'statistics of an idle bot',
    overallOf,
    { safeStats: { overallTrades: null, overallProfitTrades: null } },
    { pnl: '₹0.00', tone: 'profit', winRate: { text: '0.0%', tone: 'loss' }, trades: 0, wins: 0, losses: 0 },
  ],

  ['an answer without extremes', extremesOf, {}, []],
])('%s', (_, derive, bot, expected) => {
  // `toEqual` treats a key holding undefined like an absent one, so these rows can't tell the two
  // apart.
  expect(derive({ id: 1, ...bot })).toEqual(expected)
})

it('writes the worst result as a loss, unless it was a gain', () => {
  // An empty text is not undefined, so the highest result stays in the list and counts as 0. A
  // lowest result of 0 is no gain, so it takes the loss branch and gets its minus: -₹0.00.
  const extremes = extremesOf({ id: 1, maxProfit: '', minProfit: 0, minProfitInPercentage: -2.5, minProfitAt: at })
  expect(extremes.map(({ value, share, at }) => [value, share, at])).toEqual([
    ['₹0.00', '0.00%', undefined],
    ['-₹0.00', '2.50%', '02:35 pm'],
  ])
  // A lowest result above 0 is written as a gain, with a plus sign.
  const ofSeveralDays = extremesOf({ id: 1, maxProfit: -5, minProfit: 38_665.25 })
  expect(ofSeveralDays.map(({ value, tone }) => [value, tone])).toEqual([
    ['-₹5.00', 'loss'],
    ['+₹38,665.25', 'profit'],
  ])
})

// The largest step that a value reaches is chosen before rounding: 9,999,999 falls short of a
// crore, so 99.99999 lakh becomes 100.0L, while exactly 100,000 is already 1.0L.
it.each([
  [compactAmount, 1500, '₹1.50k'],
  [compactAmount, -250.5, '-₹250.50'],
  [compactAmount, null, '₹0.00'],
  [compactFigure, 12_345_678, '1.23Cr'],
  [compactFigure, 9_999_999, '100.0L'],
  [compactFigure, 100_000, '1.0L'],
  [compactFigure, '1234', '1.2K'],
  [compactFigure, undefined, '0'],
])('%o writes %s as %s', (format, value, text) => {
  expect(format(value)).toBe(text)
})
