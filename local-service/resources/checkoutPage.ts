import { Hono } from 'hono'
import { money } from '@/shared/formats/formatters'
import type { PaymentProviderKey } from '@/types/billing'
import type { Env } from '../http/context'
import { returnAddress, standInPage } from '../http/standInPage'
import type { Payment } from '../world/billing/billing'
import { awaitPayment, failPayment, settlePayment } from '../world/billing/payments'
import type { World } from '../world/world'

const PLANS = 'account/plan-upgrade'
const COMPANIES: Partial<Record<PaymentProviderKey, string>> = { zelvo: 'Zelvo', creem: 'Creem' }
/** Milliseconds that a slow bank takes. */
const WAIT = 12_000

interface Choice {
  text: string
  pay: (world: World, payment: Payment) => void
}

const CHOICES: Partial<Record<string, Choice>> = {
  paid: { text: 'Pay', pay: settlePayment },
  slow: { text: 'Pay through a slow bank', pay: (world, payment) => awaitPayment(world, payment, WAIT) },
  silent: { text: 'Pay through a bank that never confirms', pay: awaitPayment },
  refused: { text: 'Pay without enough money', pay: (world, payment) => failPayment(world, payment, 'refused') },
  cancelled: { text: 'Cancel', pay: (world, payment) => failPayment(world, payment, 'cancelled') },
}

const find = ({ billing }: World, order?: string) =>
  billing.payments.find(({ reference, status }) => reference === order && status === 'open')

const ended = () => standInPage('This checkout has ended', 'a checkout', [{ text: 'Back', link: `/${PLANS}` }])

/** The page on which a provider takes a payment. */
export const checkoutPage = new Hono<Env>()
  .get('/', (context) => {
    const payment = find(context.var.world, context.req.query('order'))
    if (!payment) return context.html(ended())
    const { plan, term, amount, reference: order, provider } = payment
    const title = `${plan.name}${term ? `, ${term.label}` : ''}: ${money.whole(amount)}`
    const choices = Object.entries(CHOICES).flatMap(([choice, known]) =>
      known ? [{ text: known.text, link: `/auth/pay/answer?${new URLSearchParams({ order, choice })}` }] : [],
    )
    return context.html(standInPage(title, `the checkout of ${COMPANIES[provider] ?? provider}`, choices))
  })

  .get('/answer', (context) => {
    const { order = '', choice = '' } = context.req.query()
    const { world } = context.var
    const payment = find(world, order)
    if (!payment) return context.html(ended())
    CHOICES[choice]?.pay(world, payment)
    if (payment.provider !== 'zelvo') return context.redirect(`/${PLANS}`)
    const checkout = choice === 'cancelled' ? 'cancelled' : 'done'
    return context.redirect(returnAddress(PLANS, false, { provider: 'zelvo', order, checkout }))
  })
