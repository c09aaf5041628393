import { logFailure } from '@/shared/answers/failures'
import { notify } from '@/shared/steps/notify'

interface CopyOptions {
  /** Milliseconds that the notice of success stays. */
  timeout?: number
  /** The icon of the notice of success. */
  icon?: string
  /** Stands before a failure in the log. Without this text, failures are not logged. */
  logged?: string
}

/**
 * Copies by selecting the text in a field. The field stands beside the pressed button, since an open dialog takes the
 * focus back from anything outside itself.
 */
function copyByHand(text: string): boolean {
  const pressed = document.activeElement
  const area = document.createElement('textarea')
  area.value = text
  // A phone shows no keyboard for a read-only field.
  area.readOnly = true
  area.style.position = 'fixed'
  const place = pressed?.parentElement?.closest('div') ?? document.body
  place.append(area)
  area.focus()
  area.select()
  const isCopied = document.execCommand('copy')
  area.remove()
  if (pressed instanceof HTMLElement) pressed.focus()
  return isCopied
}

/**
 * Copies a text. A browser may have a clipboard and refuse it, as in a frame or without a permission: then the text is
 * copied by hand.
 */
async function copy(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
  } catch (error) {
    if (!copyByHand(text)) throw error
  }
}

/** Copies a text; `done` and `failed` are shown as notices when given. */
export async function copyText(
  text: string,
  done?: string,
  failed?: string,
  { timeout, icon, logged }: CopyOptions = {},
): Promise<boolean> {
  try {
    await copy(text)
    if (done) notify('positive', done, { ...(timeout !== undefined && { timeout }), ...(icon && { icon }) })
    return true
  } catch (error) {
    if (logged) logFailure(error, logged)
    if (failed) notify('negative', failed)
    return false
  }
}
