import { Hono } from 'hono'
import type { Env } from '../http/context'
import { notFound } from '../http/refusal'
import { returnAddress, standInPage } from '../http/standInPage'
import { failPayment, settlePayment } from '../world/billing/payments'

/**
 * Plays the provider's script. The last digits of a card decide the outcome of its payment, and the token tells only
 * this outcome, since a real token doesn't reveal the card either.
 */
const SCRIPT = `
const OUTCOMES = { '0002': 'refused', 3155: 'requires_action', '0077': 'pending', '0127': 'silent' }
window.createCardTokeniser = () => ({
  async tokenise({ number }) {
    const outcome = OUTCOMES[number.slice(-4)] ?? 'succeeded'
    return { outcome, authentication: { scaRequired: outcome === 'requires_action' } }
  },
  createToken: async ({ outcome }) => outcome + ':' + Math.random().toString(36).slice(2),
})
`

/** The provider's script, and the page on which the card's bank asks the payer to confirm. */
export const cardProviderPages = new Hono<Env>()
  .get('/tokeniser.js', (context) => context.body(SCRIPT, 200, { 'content-type': 'text/javascript' }))
  .get('/bank', (context) => {
    const query = context.req.query()
    const answer = (choice: string) => `/auth/cards/confirmed?${new URLSearchParams({ ...query, choice })}`
    return context.html(
      standInPage('Confirm your payment', 'the bank of the card', [
        { text: 'Confirm the payment', link: answer('paid') },
        { text: 'Decline it', link: answer('refused') },
      ]),
    )
  })
  .get('/confirmed', (context) => {
    const { world } = context.var
    const { order, choice, return_to } = context.req.query()
    const payment = world.billing.payments.find(({ reference }) => reference === order)
    if (!payment) throw notFound('Payment')
    if (choice === 'paid') settlePayment(world, payment)
    else failPayment(world, payment, 'refused')
    return context.redirect(returnAddress(return_to, false, { checkout: 'success', provider: 'tagadapay' }))
  })
