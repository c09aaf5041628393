import { copyToClipboard } from 'quasar'
import { logFailure } from './failures'
import { notify } from './notify'

interface CopyOptions {
  /** Milliseconds that the notice of success stays. */
  timeout?: number
  /** The icon of the notice of success. */
  icon?: string
  /** Put before a failure in the log; without it a failure is not logged. */
  logged?: string
}

/** Copies a text; `done` and `failed` are shown as notices when given. */
export async function copyText(
  text: string,
  done?: string,
  failed?: string,
  { timeout, icon, logged }: CopyOptions = {},
): Promise<boolean> {
  try {
    await copyToClipboard(text)
    if (done) notify('positive', done, { ...(timeout !== undefined && { timeout }), ...(icon && { icon }) })
    return true
  } catch (error) {
    if (logged) logFailure(error, logged)
    if (failed) notify('negative', failed)
    return false
  }
}
