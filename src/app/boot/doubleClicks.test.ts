import { beforeEach, expect, it, vi } from 'vitest'
import { lastClick, noteShown } from '@/shared/steps/lastClick'
import { doubleClicksBoot } from './doubleClicks'

doubleClicksBoot()

const heard: string[] = []
document.body.addEventListener('click', ({ target }) => heard.push((target as Element).id))

beforeEach(() => {
  document.body.innerHTML = `
    <table><tbody>
      <tr><td><button id="stop A" /></td></tr>
      <tr><td><button id="stop B" /></td></tr>
      <tr><td><button id="stop C" /></td></tr>
    </tbody></table>
    <button id="next page" />
    <div role="option" id="bot" tabindex="-1" />
    <div role="dialog" id="question"><button id="choice"></button><footer><button id="yes" /></footer></div>`
})

/** Presses and clicks as Safari up to 17 does: only the press tells whether it was a mouse. */
function click(id: string, { pointerType = 'mouse', ...at }: PointerEventInit = {}): void {
  const place = { bubbles: true, clientX: 10, clientY: 10, detail: 1, ...at }
  const target = document.getElementById(id)
  target?.dispatchEvent(new PointerEvent('pointerdown', { ...place, pointerType }))
  target?.dispatchEvent(new MouseEvent('click', place))
}

const second = { detail: 2 }
const tap = { pointerType: 'touch', clientX: 25 }
const slip = { clientX: 14 }
const below = { clientY: 28 }
const elsewhere = { clientX: 90 }
const byKey = { detail: 0 }

it.each<[string, string, string, PointerEventInit, boolean]>([
  ['does not reach the row that has moved under the pointer', 'stop A', 'stop B', second, false],
  ['does not answer the question that the first half has opened', 'next page', 'yes', second, false],
  ['does not answer it by a finger, whose taps nobody counts', 'next page', 'yes', tap, false],
  ['does not answer it by a mouse that has slipped', 'next page', 'yes', slip, false],
  ['does not take off the option that the first half has chosen', 'bot', 'bot', second, false],
  ['may choose from the menu that the first half has opened', 'next page', 'yes', below, true],
  ['may turn a page again', 'next page', 'next page', second, true],
  ['may choose in another place', 'next page', 'yes', elsewhere, true],
  ['may go by key to where the focus is', 'next page', 'yes', byKey, true],
])('the second half of a double click %s', (_, first, next, how, isHeard) => {
  click('question', { clientX: 500 })
  heard.splice(0)
  click(first)
  click(next, how)
  click(next, how)
  expect(heard).toEqual(isHeard ? [first, next, next] : [first])
})

it('a double click begins no second step on the same button, whichever way its halves are counted', () => {
  click('question', { clientX: 500 })
  heard.splice(0)
  click('stop A')
  lastClick().hasBegunStep = true
  click('stop A', second)
  click('stop A')
  click('stop B', elsewhere)
  expect(heard).toEqual(['stop A', 'stop B'])
})

it('a press from before a question could be read does not answer it, however late the question is shown', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0)
  const clickAt = (time: number, id: string) => {
    clock.mockReturnValue(time)
    click(id, tap)
  }
  const painted = () => new Promise(requestAnimationFrame)
  click('question', { clientX: 500 })
  heard.splice(0)
  clickAt(0, 'next page')
  // A slow phone is still working on the first press.
  clickAt(700, 'yes')
  await painted()
  clickAt(1100, 'yes')
  expect(heard).toEqual(['next page'])
  clickAt(1700, 'yes')
  expect(heard).toEqual(['next page', 'yes'])
  await painted()

  clickAt(5000, 'next page')
  await painted()
  // The question waits for an answer of the service.
  clock.mockReturnValue(6000)
  noteShown()
  await painted()
  clickAt(6400, 'yes')
  clickAt(7000, 'yes')
  expect(heard).toEqual(['next page', 'yes', 'next page', 'yes'])
  clock.mockRestore()
})

it('a key answers a question only once somebody can have read it, and not while it is held down', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0)
  function isTaken(time: number, { repeat = false, id = 'yes' } = {}): boolean {
    clock.mockReturnValue(time)
    const press = new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true })
    return document.getElementById(id)?.dispatchEvent(press) ?? false
  }
  noteShown()
  await new Promise(requestAnimationFrame)
  expect([isTaken(300), isTaken(700, { repeat: true }), isTaken(700)]).toEqual([false, false, true])
  expect(isTaken(300, { id: 'choice' })).toBe(true)
  clock.mockRestore()
})

it('no click reaches a row that has only just moved', async () => {
  document.getElementById('stop B')?.closest('tr')?.remove()
  await Promise.resolve()
  heard.splice(0)
  click('stop C', { clientX: 500 })
  click('stop A')
  expect(heard).toEqual(['stop A'])
})
