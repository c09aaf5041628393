import { buildSettings } from '@/shared/buildSettings'
import { withoutUnseen } from '@/shared/forms/unseenMarks'

const STYLESHEET_ID = 'icon-stylesheet'

/**
 * Loads the icon font for brand icons that the service names by class. The client draws its own marks, so the
 * stylesheet is fetched only by a build that names it together with its digest.
 */
export function iconStylesheetBoot(): void {
  const { url, integrity } = buildSettings.iconStylesheet
  if (typeof document === 'undefined' || !url || !integrity || document.getElementById(STYLESHEET_ID)) return
  const link = document.createElement('link')
  link.id = STYLESHEET_ID
  link.rel = 'stylesheet'
  link.href = url
  link.integrity = integrity
  link.crossOrigin = 'anonymous'
  link.referrerPolicy = 'no-referrer'
  document.head.append(link)
}

/**
 * Takes the buttons that empty a field out of the Tab order, where Quasar puts them. Tab goes from field to field; with
 * the keyboard a field is emptied by deleting its text.
 */
export function clearSignsBoot(): void {
  const takeOut = ({ key }: KeyboardEvent) => {
    if (key !== 'Tab') return
    for (const sign of document.querySelectorAll<HTMLElement>('.q-field__focusable-action')) sign.tabIndex = -1
  }
  window.addEventListener('keydown', takeOut, { capture: true })
}

/**
 * Keeps a half-typed date in its field. Vue copies a field's value, which is empty then, into the `value` attribute, and
 * Firefox empties a date field whose attribute changes.
 */
export function halfDatesBoot(): void {
  const set = HTMLInputElement.prototype.setAttribute
  HTMLInputElement.prototype.setAttribute = function (name, value) {
    if (name !== 'value' || !this.validity.badInput) set.call(this, name, value)
  }
}

/**
 * Takes a word that an input method is still composing once a finger or the mouse reaches something else. In Firefox, the
 * kit leaves a word in Hindi, or one with an apostrophe, to its end, and "Send" would send the text without it.
 */
export function composedWordsBoot(): void {
  const take = () => {
    const field = document.activeElement
    // The kit marks a field whose word it leaves out, and takes the word with a change.
    if (field && 'qComposing' in field && field.qComposing) field.dispatchEvent(new Event('change'))
  }
  window.addEventListener('pointerover', take, { capture: true })
}

/**
 * Keeps a masked text from being copied, cut or dragged, as a password input does. In Chrome only its dots would go along,
 * and be saved where they are pasted.
 */
export function maskedTextsBoot(): void {
  const refuse = (event: Event) => {
    if (event.target instanceof Element && event.target.matches('.masked')) event.preventDefault()
  }
  for (const step of ['copy', 'cut', 'dragstart']) window.addEventListener(step, refuse, { capture: true })
}

/** Gives `URL.canParse` to browsers that lack it, as does the last Safari for an iPhone 8 or X. */
export function addressCheckBoot(): void {
  URL.canParse ??= (address, base) => {
    try {
      return Boolean(new URL(address, base))
    } catch {
      return false
    }
  }
}

/** Gives `AbortSignal.timeout` to browsers that lack it, as does the last Safari for an iPhone 6s or 7. */
export function timeLimitsBoot(): void {
  AbortSignal.timeout ??= (milliseconds) => {
    const limit = new AbortController()
    setTimeout(() => limit.abort(), milliseconds)
    return limit.signal
  }
}

const PASSIVE = new Set(['touchstart', 'touchmove', 'wheel', 'mousewheel'])

/**
 * Makes touch and wheel listeners passive, so that they can't hold up scrolling, unless they say otherwise themselves.
 */
export function passiveListenersBoot(): void {
  if (typeof window === 'undefined') return
  const add = EventTarget.prototype.addEventListener
  EventTarget.prototype.addEventListener = function (type, listener, options) {
    add.call(this, type, listener, PASSIVE.has(type.toLowerCase()) ? passive(options) : options)
  }
}

function passive(options?: boolean | AddEventListenerOptions): AddEventListenerOptions {
  if (typeof options === 'boolean') return { capture: options, passive: true }
  return options?.passive === undefined ? { ...options, passive: true } : options
}

/** The types of fields that hold a text of one line. */
const TEXTS = ['email', 'password', 'search', 'tel', 'text', 'url']

/** People's own passwords stay as they are entered: whoever pastes one again brings the same marks along. */
const PASSWORDS = ['current-password', 'new-password']

/**
 * Makes each field of one line tell what it shows once it is left: without marks that nobody can see, which a broker
 * would refuse in a key, and also after a password manager that announces only the change.
 */
export function shownValuesBoot(): void {
  const told = new WeakMap<EventTarget, string>()
  const isText = (target: unknown): target is HTMLInputElement =>
    target instanceof HTMLInputElement && TEXTS.includes(target.type) && target.getAttribute('role') !== 'combobox'
  const note = ({ target }: Event) => {
    if (isText(target)) told.set(target, target.value)
  }
  const tell = ({ target }: Event) => {
    if (!isText(target)) return
    const shown = PASSWORDS.includes(target.autocomplete) ? target.value : withoutUnseen(target.value)
    if (shown !== target.value) target.value = shown
    if (shown !== told.get(target)) target.dispatchEvent(new Event('input', { bubbles: true }))
  }
  window.addEventListener('input', note, { capture: true })
  window.addEventListener('change', tell, { capture: true })
}
