import { expect, it, vi } from 'vitest'
import { csvText } from './csv'
import { linkAddress, openExternal } from './links'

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

it('opens web addresses alone, and without a way back', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const refused = ['javascript:alert(1)', 'data:text/html,x', '//host', '/path', 'file:///etc', '', null]
  expect(refused.filter(openExternal)).toEqual([])
  expect(open).not.toHaveBeenCalled()
  expect(openExternal('https://a.example/x')).toBe(true)
  expect(open).toHaveBeenCalledWith('https://a.example/x', '_blank', expect.stringContaining('noopener'))
})

it('offers no link that signs its reader out, however it is written', () => {
  const here = location.origin
  const links = ['/logout', `${here}/logout`, `${here}/bots/../logout?a=1`, `${here}/bots`, 'https://a.example/logout']
  expect(links.filter(linkAddress)).toEqual([`${here}/bots`, 'https://a.example/logout'])
})
