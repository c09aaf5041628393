import { cardPayment } from '../card/cardPayment'
import { upiPayment } from '../upi/upiPayment'
import { zelvoPayment } from '../zelvo/zelvoPayment'
import { hostedPage } from './hostedPage'
import type { PaymentWay } from './payment'

/**
 * All ways to pay. In this order they are asked whether a checkout is theirs, and whether a payer comes back from them.
 */
export const PAYMENT_WAYS: readonly PaymentWay[] = [cardPayment, upiPayment, zelvoPayment, hostedPage]
