import { choices, type Field } from '@/shared/forms/fields'
import type { PlaygroundOrder } from '@/types/playground'

export type OrderForm = Omit<PlaygroundOrder, 'demate_account_id' | 'derivative_script'>

export const emptyOrder = (): OrderForm => ({
  transaction_type: 'BUY',
  qty: 1,
  order_type: 'MARKET',
  product: 'I',
  price: 0,
  trigger_price: 0,
})

export const ORDER_FIELDS: Field<keyof OrderForm>[] = [
  { name: 'transaction_type', label: 'Transaction Type', options: choices({ BUY: 'BUY', SELL: 'SELL' }) },
  { name: 'qty', label: 'Quantity', kind: 'number', min: 1 },
  { name: 'order_type', label: 'Order Type', options: choices({ MARKET: 'MARKET', LIMIT: 'LIMIT' }) },
  { name: 'product', label: 'Product', options: choices({ I: 'Intraday (I)', D: 'Delivery (D)' }) },
  { name: 'price', label: 'Price', kind: 'number', min: 0, step: 0.05, hint: 'Limit orders only' },
  { name: 'trigger_price', label: 'Trigger Price', kind: 'number', min: 0, step: 0.05, hint: 'SL orders' },
]
