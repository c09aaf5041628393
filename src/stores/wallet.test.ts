import { expect, it } from 'vitest'
import { Refusal, fakeService } from '@/testing/fakeService'
import { fetchWallet } from './wallet'

const NOTHING = {
  main_wallet: { balance: 0, usage: 0 },
  reward_balance: 0,
  plan: { name: '' },
  usage_allowance: null,
  wallet_rules: { tier: 'free', fees: { profit: 0, loss: 0 } },
  balance_deductions: [],
  investment_payouts: { total_withdrawn: 0, recent: [] },
}

it.each<[string, unknown, object]>([
  ['in data', { data: { reward_balance: 5, usage_allowance: '1500' } }, { reward_balance: 5, usage_allowance: 1500 }],
  ['by itself', { reward_balance: 5, usage_allowance: 0 }, { reward_balance: 5, usage_allowance: 0 }],
  ['in part', { data: { main_wallet: { usage: 3 }, reward_list: null } }, { main_wallet: { balance: 0, usage: 3 } }],
  ['with odd members', { data: { balance_deductions: [null], reward_list: { 1: {} } } }, { reward_list: [] }],
  ['empty', '', {}],
  ['without a result', { data: null }, {}],
])('reads a wallet that comes %s', async (_, body, expected) => {
  const sent = fakeService(() => body)
  expect(await fetchWallet()).toMatchObject({ ...NOTHING, ...expected })
  expect(sent[0]).toMatchObject({ path: '/v1/users', body: { method: 'getWalletUsageAndBalances' } })
})

it.each([new Refusal(500), { success: false, message: 'no' }, '<html>'])(
  'never reads a failure as an empty wallet',
  async (answer) => {
    fakeService(() => answer)
    await expect(fetchWallet()).rejects.toThrow()
  },
)
