import { useEventListener } from '@vueuse/core'
import { isRecord } from '@/shared/answers/rows'

type TextField = HTMLInputElement | HTMLTextAreaElement

/** Fields that somebody has typed into, each with its text before, or with the text that was last sent. */
const typed = new Map<TextField, string>()
/** In epoch milliseconds. */
let lastTypedAt = 0

const NO_TEXT = ['button', 'checkbox', 'file', 'radio', 'range', 'submit']
const isTextField = (target: unknown): target is TextField =>
  target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && !NO_TEXT.includes(target.type))

/** Search texts are quickly typed again: nobody minds losing one. */
const isSearch = (field: TextField) =>
  field.matches('[type="search"], [inputmode="search"], [role="combobox"]') || field.closest('.filter-bar') !== null

/** Watches typing in all fields of the page. */
export function watchTyping(): void {
  const found = new WeakMap<TextField, string>()
  useEventListener(document, 'focusin', ({ target }) => {
    if (isTextField(target)) found.set(target, target.value)
  })
  useEventListener(document, 'input', ({ target }) => {
    if (!isTextField(target)) return
    lastTypedAt = Date.now()
    if (!isSearch(target) && !typed.has(target)) typed.set(target, found.get(target) ?? '')
  })
}

/** All texts and numbers in a request's body, however deep. */
function textsIn(body: unknown): string[] {
  if (body instanceof FormData) return textsIn([...body.values()])
  if (Array.isArray(body)) return body.flatMap(textsIn)
  return isRecord(body) ? textsIn(Object.values(body)) : [String(body).trim()]
}

/**
 * From this many characters on, a text that stands inside a sent one counts as sent: a shorter one stands inside many
 * by chance.
 */
const ENOUGH = 8

/** Marks texts as saved that a request has taken to the service, unless the service refused it. */
export function noteSent(body: unknown, answer: unknown): void {
  if (!typed.size || (isRecord(answer) && answer.success === false)) return
  const sent = textsIn(body)
  for (const field of typed.keys()) {
    const text = field.value.trim()
    if (sent.some((one) => one === text || (text.length >= ENOUGH && one.includes(text)))) typed.set(field, field.value)
  }
}

/** Whether a field holds a text that was neither saved nor sent. */
export function isAnythingTyped(): boolean {
  for (const field of typed.keys()) if (!field.isConnected) typed.delete(field)
  return [...typed].some(([{ value }, before]) => value.trim() !== '' && value !== before)
}

/** In milliseconds. */
const PAUSE = 60_000

/** Whether somebody is typing: the focus is in a field, and a key was pressed there less than a minute ago. */
export const isTyping = (): boolean => isTextField(document.activeElement) && Date.now() - lastTypedAt < PAUSE
