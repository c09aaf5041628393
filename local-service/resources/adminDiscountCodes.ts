import type { AdminDiscountCodeMethods } from '@/types/remote/admin/discountCodes'
import type { Call } from '../http/context'
import { check, notFound } from '../http/refusal'
import type { Serves } from '../http/serves'
import { planWith } from '../world/plans'
import { staffOnly } from './staffOnly'

const adminDiscountCodesList = ({ world }: Call) => ({
  data: world.discounts.filter(({ isUnheardOf }) => !isUnheardOf),
})

function adminDiscountCodeSync({ world, args }: Call) {
  const found = world.discounts.find(({ code }) => code === args.text('discount_code')?.toUpperCase())
  if (!found) throw notFound('Discount code')
  found.isUnheardOf = false
  return { success: true }
}

function adminDiscountCodeCreate({ world, args }: Call) {
  const id = world.nextId()
  const name = args.text('name') ?? ''
  const code = args.text('code')?.toUpperCase() ?? `ORVIX${id}`
  const type = args.text('type') ?? ''
  const duration = args.text('duration') ?? ''
  const percentage = args.number('percentage')
  const amount_cents = args.number('amount_cents')
  check({
    name: !name && 'The name is required.',
    code: world.discounts.some((other) => other.code === code) && 'There is such a code already.',
    percentage: type === 'percentage' && !(percentage && percentage <= 100) && 'Enter a percentage up to 100.',
    amount_cents: type === 'fixed' && !amount_cents && 'Enter an amount.',
    duration_in_months: duration === 'repeating' && !args.number('duration_in_months') && 'Enter the months.',
  })
  const plans = (args.list('applies_to_plan_ids') ?? []).map((planId) => planWith(world, Number(planId)))
  world.discounts.unshift({
    id,
    name,
    code,
    type,
    percentage,
    amount_cents,
    duration,
    currency: args.text('currency'),
    applies_to_provider_product_ids: plans.flatMap((plan) => plan?.productId ?? []),
    redeem_count: 0,
    status: 'active',
    provider_discount_id: `dis_${id}`,
  })
  return { success: true }
}

function adminDiscountCodeDelete({ world, args }: Call) {
  const place = world.discounts.findIndex((code) => code.provider_discount_id === args.text('provider_discount_id'))
  if (place < 0) throw notFound('Discount code')
  world.discounts.splice(place, 1)
  return { success: true }
}

/** Discount codes, which the payment provider keeps. */
export const adminDiscountCodes: Serves<'admin', keyof AdminDiscountCodeMethods> = staffOnly({
  adminDiscountCodesList: { flat: adminDiscountCodesList },
  adminDiscountCodeSync: { nested: adminDiscountCodeSync },
  adminDiscountCodeCreate: { nested: adminDiscountCodeCreate },
  adminDiscountCodeDelete: { nested: adminDiscountCodeDelete },
})
