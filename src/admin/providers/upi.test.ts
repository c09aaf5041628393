import { expect, it } from 'vitest'
import { isUpiId, payeeOf, previewLink } from './upi'

it.each([
  ['', true],
  ['   ', true],
  [' ravi.k_1-a@okbank ', true],
  ['r@okbank', false],
  ['ravi@ok1', false],
  ['ravi@ok@bank', false],
  ['ravi k@okbank', false],
])('tells whether "%s" may be saved as a UPI id: %s', (text, isAllowed) => {
  expect(isUpiId(text)).toBe(isAllowed)
})

it.each([
  [{ upi_id: ' ', note: 'x' }, ''],
  [{ upi_id: ' ravi@bank ', note: '  ' }, 'upi://pay?pa=ravi%40bank&pn=Orvix%20Bot&am=1.00&cu=INR'],
  [
    { upi_id: 'ravi@bank', payee_name: ' Ravi ', note: 'Plan & more' },
    'upi://pay?pa=ravi%40bank&pn=Ravi&am=1.00&cu=INR&tn=Plan%20%26%20more',
  ],
])('writes the payment link of the payee %j as "%s"', (payee, link) => {
  expect(previewLink(payeeOf(payee))).toBe(link)
})

it('reads a payee whose flag is a number and whose texts are missing', () => {
  expect(payeeOf({ enabled: 1, upi_id: null })).toEqual({ enabled: true, upi_id: '', payee_name: '', note: '' })
  expect(payeeOf({ enabled: 0, upi_id: 5 })).toMatchObject({ enabled: false, upi_id: '5' })
})
