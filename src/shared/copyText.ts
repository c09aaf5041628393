import { copyToClipboard } from 'quasar'
import { notify } from './notify'

/** Copies a text; `done` and `failed` are shown as notices when given. */
export async function copyText(text: string, done?: string, failed?: string): Promise<boolean> {
  try {
    await copyToClipboard(text)
    if (done) notify('positive', done)
    return true
  } catch {
    if (failed) notify('negative', failed)
    return false
  }
}
