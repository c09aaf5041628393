import { Dialog } from 'quasar'
import { noteShown } from './lastClick'

export interface Question {
  title?: string
  message: string
  ok?: string
  cancel?: string
  /** Marks a step that can't be taken back: the focus is on "Cancel", so that Enter cancels. */
  danger?: boolean
  /** The Escape key cancels too. */
  escapable?: boolean
  /** The confirming button's colour, unless `danger` says enough. */
  color?: string
}

/** Asks before something happens. Only the confirming button says yes; texts are text, never markup. */
export function confirmAction({
  title = 'Confirm',
  message,
  ok = 'OK',
  cancel = 'Cancel',
  danger = false,
  escapable = false,
  color = danger ? 'negative' : 'primary',
}: Question): Promise<boolean> {
  const name = { 'aria-label': `${title}: ${message}` }
  return new Promise((resolve) => {
    Dialog.create({
      ...name,
      title,
      message,
      html: false,
      // Not `persistent`: that would leave the question open over the next screen, where its answer does nothing.
      noBackdropDismiss: true,
      noEscDismiss: !escapable,
      focus: danger ? 'cancel' : 'ok',
      ok: { label: ok, unelevated: true, color },
      cancel: { label: cancel, flat: true, color: 'primary' },
    })
      .onOk(() => resolve(true))
      .onDismiss(() => resolve(false))
    noteShown()
  })
}
