import { expect, it } from 'vitest'
import { csvText } from './csv'

it('keeps texts in a CSV file from running as formulas, and figures figures', () => {
  expect(
    csvText([
      ['Bot', 'P&L', 'Note'],
      ['=HYPERLINK("x")', -250.5, '-250.50'],
      ['@sum', '-1,250', '+cmd'],
      ['a, "b"\nc', null, 0],
      [1e-7, 0.1 + 0.2, 1e21],
    ]),
  ).toBe(
    [
      'Bot,P&L,Note',
      `"'=HYPERLINK(""x"")",-250.5,-250.50`,
      `'@sum,"-1,250",'+cmd`,
      '"a, ""b""\nc",,0',
      `0.0000001,${0.1 + 0.2},1000000000000000000000`,
    ].join('\r\n'),
  )
})
