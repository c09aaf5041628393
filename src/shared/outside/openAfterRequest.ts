import { notify } from '@/shared/steps/notify'
import { openExternal } from './links'

/**
 * Opens an outside address that had to be asked for first. Safari blocks the new tab, since the press that asked is over
 * by then. The notice offers the address once more: its button is a press of its own.
 */
export function openAfterRequest(address: string | undefined, name: string, message: string): void {
  const open = () => openExternal(address)
  if (!open()) return
  notify('info', message, { timeout: 6000, actions: [{ label: name, color: 'white', handler: open }] })
}
