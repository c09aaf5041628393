import { expect, it, vi } from 'vitest'
import { linkAddress, newTabLink, openExternal, siteOrigin } from './links'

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

it('gives others the website’s address in the phone app, and keeps the client’s own paths in its only window', () => {
  vi.stubGlobal('location', new URL('capacitor://localhost/support'))
  expect(siteOrigin()).toBe('https://orvixbot.example')
  expect(newTabLink('/bots/create').target).toBeUndefined()
  expect(newTabLink('https://a.example/').target).toBe('_blank')
})
