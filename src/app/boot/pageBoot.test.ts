import { expect, test, vi } from 'vitest'
import { halfDatesBoot, iconStylesheetBoot, passiveListenersBoot, shownValuesBoot } from './pageBoot'

test('touch and wheel listeners are passive unless they say otherwise', () => {
  const original = EventTarget.prototype.addEventListener
  const add = vi.fn()
  EventTarget.prototype.addEventListener = add
  passiveListenersBoot()
  const listener = () => undefined
  const target = new EventTarget()
  target.addEventListener('TouchMove', listener, true)
  target.addEventListener('wheel', listener)
  target.addEventListener('wheel', listener, { once: true })
  target.addEventListener('wheel', listener, { passive: false })
  target.addEventListener('click', listener)
  EventTarget.prototype.addEventListener = original
  expect(add.mock.calls.map(([, , options]) => options as unknown)).toEqual([
    { capture: true, passive: true },
    { passive: true },
    { once: true, passive: true },
    { passive: false },
    undefined,
  ])
})

test('an icon stylesheet is fetched only with its digest, and once', () => {
  const links = () => document.head.querySelectorAll('link')
  vi.stubEnv('VITE_ICON_STYLESHEET_URL', 'https://icons.example/all.css')
  iconStylesheetBoot()
  expect(links()).toHaveLength(0)
  vi.stubEnv('VITE_ICON_STYLESHEET_INTEGRITY', 'sha512-x')
  iconStylesheetBoot()
  iconStylesheetBoot()
  expect(links()).toHaveLength(1)
  expect(links()[0]?.getAttribute('integrity') ?? links()[0]?.integrity).toBe('sha512-x')
})

test('the empty value of a half-typed date is not copied into its attribute', () => {
  halfDatesBoot()
  const field = document.createElement('input')
  field.setAttribute('value', '2026-03-14')
  vi.spyOn(field, 'validity', 'get').mockReturnValue({ badInput: true } as ValidityState)
  field.setAttribute('value', '')
  field.setAttribute('min', '2026-03-01')
  expect(field.outerHTML).toMatch(/value="2026-03-14" min="2026-03-01"/)
})

test('a field that is left tells what it shows', () => {
  shownValuesBoot()
  const field = document.createElement('input')
  document.body.append(field)
  const told: string[] = []
  field.addEventListener('input', () => told.push(field.value))
  const enter = (text: string, events: string[]) => {
    field.value = text
    events.forEach((type) => field.dispatchEvent(new Event(type, { bubbles: true })))
    return told.splice(0)
  }
  expect(enter('typed ', ['input', 'change'])).toEqual(['typed '])
  expect(enter('filled in', ['change'])).toEqual(['filled in'])
  expect(enter('\u202a+91 98765\u202c\u00a0', ['input', 'change']).at(-1)).toBe('+91 98765')
  expect(enter('क्\u200dष', ['input', 'change'])).toEqual(['क्\u200dष'])
  field.autocomplete = 'off'
  expect(enter('se\u200bcret', ['input', 'change']).at(-1)).toBe('secret')
  field.autocomplete = 'new-password'
  expect(enter('se\u200bcret', ['input', 'change'])).toEqual(['se\u200bcret'])
})
