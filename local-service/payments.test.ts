import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CardPaymentAnswer, CheckoutStart, PlanCatalogue, UpiReturnDetails } from '@/types/billing'
import type { PlanInvoice, WalletBalances } from '@/types/wallet'
import { startService, type RunningService } from './runningService'
import { decideRequest } from './world/billing/payments'
import { demoAccounts, isStaff } from './world/people'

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
const start = async (provider: string, terms = {}) => {
  const { payment } = (await ask<CheckoutStart>('startPlanCheckout', { plan_id: 3, provider, ...terms })).data
  return { plan_id: 3, invoice_id: payment?.invoice_id }
}

it.each([
  ['succeeded', 'succeeded', 1],
  ['refused', 'refused', 0],
  ['requires_action', 'requires_action', 1],
])('charges a card at most once: %s', async (outcome, expected, bought) => {
  const paid = async () => (await receipts()).filter(({ status }) => status === 'paid')
  const known = (await paid()).length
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
  const [latest, before] = await paid()
  expect((await paid()).length - known).toBe(bought)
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

it('takes a claim from whoever has only wished for the plan, and tells of the claim first', async () => {
  const { world } = running.service
  const [earlier] = world.billing.requests.filter(({ payment, status }) => !payment && status === 'pending')
  const pro = world.plans.find(({ id }) => id === 3)
  const trader = demoAccounts.find(({ label }) => label === 'Trader')
  if (!earlier || !pro || !trader) throw new Error('Nobody has wished for a plan')
  const wish = { ...earlier, userId: trader.id, plan: pro }
  world.billing.requests.push(wish)
  expect((await catalogue()).pending_request).toMatchObject({ payment_method: null, payment_reference: null })

  const claim = { ...(await start('upi')), payment_reference: '607112845530' }
  expect((await ask('submitUpiPaymentClaim', claim)).status).toBe(200)
  expect((await catalogue()).pending_request).toMatchObject({ payment_reference: '607112845530' })

  await ask('processTagadapayPlanPayment', { ...(await start('tagadapay')), tagada_token: 'succeeded:1' })
  expect(wish.status).toBe('approved')
  expect(earlier.status).toBe('pending')
})

it('books a claim on the payment whose link was followed, also after a first claim was declined', async () => {
  const { world } = running.service
  const administrator = world.people.find(isStaff)
  if (!administrator) throw new Error('Nobody can decide')
  const long = await start('upi', { plan_term_id: 31 })
  await start('upi')
  await running.send('GET', `/api/v1/upi/return/OB-${long.invoice_id}`, token)
  for (const payment_reference of ['607112845530', '607112845531']) {
    expect((await ask('submitUpiPaymentClaim', { plan_id: 3, payment_reference })).status).toBe(200)
    const request = world.billing.requests.at(-1)
    expect(request).toMatchObject({ paymentReference: payment_reference, payment: { id: long.invoice_id } })
    if (request) decideRequest(world, request, { status: 'rejected', by: administrator, note: null })
  }
  expect((await receipts())[0]).toMatchObject({ id: long.invoice_id, status: 'refused', paid_at: null })
})

it('has users pay by UPI to the payee that staff have named, while UPI is switched on', async () => {
  const { upi } = running.service.world.providers
  upi.upi_id = 'other@example'
  const { data } = await ask<CheckoutStart>('startPlanCheckout', { plan_id: 3, provider: 'upi' })
  expect(data.payment).toMatchObject({ upi_id: 'other@example', qr_data: expect.stringContaining('other%40example') })
  upi.enabled = false
  const pro = (await catalogue()).plans.find(({ id }) => id === 3)
  expect(pro?.payment_providers?.map(({ key }) => key)).toEqual(['tagadapay', 'zelvo', 'creem'])
  expect((await ask('startPlanCheckout', { plan_id: 3, provider: 'upi' })).status).toBe(422)
})

it('works out a wallet from the trades', async () => {
  const wallet = (await ask<WalletBalances>('getWalletUsageAndBalances')).data
  const { usage, balance } = wallet.main_wallet
  expect(usage).toBeGreaterThan(0)
  expect(wallet.daily_trade_fees.reduce((sum, { total }) => sum + total, 0)).toBeCloseTo(usage)
  expect(balance + usage).toBeCloseTo(wallet.usage_allowance ?? 0)
})
