import { useEventListener } from '@vueuse/core'
import { isRecord } from '@/shared/answers/rows'

type TextField = HTMLInputElement | HTMLTextAreaElement

/** The fields that somebody has typed into, with what stood there before, or what was saved or sent of it last. */
const typed = new Map<TextField, string>()
let lastKey = 0

const NO_TEXT = ['button', 'checkbox', 'file', 'radio', 'range', 'submit']
const isTextField = (target: unknown): target is TextField =>
  target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && !NO_TEXT.includes(target.type))

/** What is typed to find something is soon typed again. */
const isSearch = (field: TextField) =>
  field.matches('[type="search"], [inputmode="search"], [role="combobox"]') || field.closest('.filter-bar') !== null

/** Watches what is typed, wherever it is. */
export function watchTyping(): void {
  const found = new WeakMap<TextField, string>()
  useEventListener(document, 'focusin', ({ target }) => {
    if (isTextField(target)) found.set(target, target.value)
  })
  useEventListener(document, 'input', ({ target }) => {
    if (!isTextField(target)) return
    lastKey = Date.now()
    if (!isSearch(target) && !typed.has(target)) typed.set(target, found.get(target) ?? '')
  })
}

/** The texts and numbers in what was sent, however deep. */
function textsIn(body: unknown): string[] {
  if (body instanceof FormData) return textsIn([...body.values()])
  if (Array.isArray(body)) return body.flatMap(textsIn)
  return isRecord(body) ? textsIn(Object.values(body)) : [String(body).trim()]
}

/** A longer text may have been sent as a part of another one; a few characters stand in any. */
const FEW = 8

/** What a request has taken to the service won't be lost, unless this refused it. */
export function noteSent(body: unknown, answer: unknown): void {
  if (!typed.size || (isRecord(answer) && answer.success === false)) return
  const sent = textsIn(body)
  for (const field of typed.keys()) {
    const text = field.value.trim()
    if (sent.some((one) => one === text || (text.length >= FEW && one.includes(text)))) typed.set(field, field.value)
  }
}

/** Whether a text stands in a field that nobody has saved or sent. */
export function isAnythingTyped(): boolean {
  for (const field of typed.keys()) if (!field.isConnected) typed.delete(field)
  return [...typed].some(([{ value }, before]) => value.trim() !== '' && value !== before)
}

const PAUSE = 60_000

/** Whether somebody is at it: the focus is in a field, and a key was pressed there less than a minute ago. */
export const isTyping = (): boolean => isTextField(document.activeElement) && Date.now() - lastKey < PAUSE
