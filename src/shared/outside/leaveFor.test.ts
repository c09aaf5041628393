import { expect, it, vi } from 'vitest'
import { showPage } from '@/testing/showPage'
import { leaveFor } from './leaveFor'

it('ends its wait for the way back once the page is seen again', async () => {
  const assign = vi.spyOn(window.location, 'assign').mockReturnValue()
  const seen = vi.fn()
  const left = leaveFor('https://creem.io/pay').then(seen)
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: false }))
  await Promise.resolve()
  expect(assign.mock.calls).toEqual([['https://creem.io/pay']])
  expect(seen.mock.calls).toEqual([])
  document.dispatchEvent(new Event('visibilitychange'))
  await left
  expect(seen).toHaveBeenCalledOnce()
})

it('ends its wait if the page was never left, but not while the payer is elsewhere', async () => {
  vi.useFakeTimers()
  vi.spyOn(window.location, 'assign').mockReturnValue()
  const ended: string[] = []
  void leaveFor('https://creem.io/silent').then(() => ended.push('never left'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toEqual(['never left'])

  showPage('hidden')
  void leaveFor('https://creem.io/beside-the-app').then(() => ended.push('back'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(ended).toEqual(['never left'])
  showPage('visible')
  await vi.advanceTimersByTimeAsync(0)
  expect(ended).toEqual(['never left', 'back'])
  vi.useRealTimers()
})
