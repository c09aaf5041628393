// @vitest-environment node
import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CardPaymentAnswer, CheckoutStart, PlanCatalogue, UpiReturnDetails } from '@/types/billing'
import type { PlanInvoice, WalletBalances } from '@/types/wallet'
import { startService, type RunningService } from './runningService'

let running: RunningService
let token: string

beforeEach(async () => {
  running = await startService({ size: { historyDays: 2 } })
  token = running.tokenOf('Trader')
})
afterEach(() => running.stop())

const ask = async <Result>(method: string, args: object = {}) => {
  const { status, body } = await running.call<{ data: Result }>(token, 'users', method, args)
  return { status, data: body.data }
}
const catalogue = async () => (await ask<PlanCatalogue>('getAvailablePlans')).data
const receipts = async () => (await ask<{ invoices: PlanInvoice[] }>('listInvoices')).data.invoices
const start = async (provider: string) => {
  const { payment } = (await ask<CheckoutStart>('startPlanCheckout', { plan_id: 3, provider })).data
  return { plan_id: 3, invoice_id: payment?.invoice_id }
}

it.each([
  ['succeeded', 'succeeded', 1],
  ['refused', 'refused', 0],
  ['requires_action', 'requires_action', 1],
])('charges a card that is %s, once', async (outcome, expected, bought) => {
  const known = (await receipts()).length
  const order = {
    ...(await start('tagadapay')),
    tagada_token: `${outcome}:1`,
    return_url: `http://${running.host}/plans`,
  }
  const { status, redirect_url } = (await ask<CardPaymentAnswer>('processTagadapayPlanPayment', order)).data
  expect(status).toBe(expected)
  if (redirect_url) {
    const bank = await running.send<string>('GET', redirect_url.replace(/^https?:\/\/[^/]+/, ''))
    const confirm = /href="([^"]+choice=paid)"/.exec(bank.body)?.[1]?.replaceAll('&amp;', '&') ?? ''
    expect((await running.send('GET', confirm)).status).toBe(302)
  }
  const [latest, before] = await receipts()
  expect((await receipts()).length - known).toBe(bought)
  if (!bought) return
  expect(latest).toMatchObject({ plan_name: 'Pro', status: 'paid', period_start: before?.period_end })
  expect((await ask('processTagadapayPlanPayment', order)).status).toBe(422)
})

it('keeps one claim waiting for staff, and tells a return link’s payment once', async () => {
  const order = await start('upi')
  const reference = `OB-${order.invoice_id}`
  const follow = () => running.send<{ data: UpiReturnDetails }>('GET', `/api/v1/upi/return/${reference}`, token)
  expect((await follow()).body.data).toMatchObject({ plan_id: 3, amount: 2_499, pending_claim_exists: false })
  expect((await follow()).status).toBe(410)

  const claim = { ...order, payment_reference: '607112845530' }
  expect((await ask('submitUpiPaymentClaim', claim)).status).toBe(200)
  expect((await ask('submitUpiPaymentClaim', claim)).status).toBe(422)
  expect((await catalogue()).pending_request).toMatchObject({
    payment_method: 'upi',
    payment_reference: '607112845530',
  })
  expect((await receipts())[0]).toMatchObject({ status: 'pending', paid_at: null, period_start: null })

  await ask('processTagadapayPlanPayment', { ...(await start('tagadapay')), tagada_token: 'succeeded:1' })
  expect((await receipts())[0]?.period_end).toBe((await catalogue()).subscription?.expires_at)
})

it('adds a wallet up from the trades', async () => {
  const wallet = (await ask<WalletBalances>('getWalletUsageAndBalances')).data
  const { usage, balance } = wallet.main_wallet
  expect(usage).toBeGreaterThan(0)
  expect(wallet.daily_trade_fees.reduce((sum, { total }) => sum + total, 0)).toBeCloseTo(usage)
  expect(balance + usage).toBeCloseTo(wallet.usage_allowance ?? 0)
})
