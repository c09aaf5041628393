import { apiErrorMessage } from '@/shared/answers/failures'

/**
 * Takes the text on a request without an answer. Where the service broke and told the reason, that stands in place of
 * "did not answer" or "got no answer".
 */
export function withReason(text: string, error: unknown): string {
  const reason = apiErrorMessage(error, '')
  return reason ? text.replace(/did not answer|got no answer/, () => `failed ("${reason}")`) : text
}

// Texts for `unsure` of `useAction`: the notice after a request without an answer, and the question before the next
// try.

/** For messages, which can't be called back from the people whom they have reached. */
export const SENDING = {
  text: 'The service did not answer, so this may have been sent all the same. Look whether it arrived before you send it again.',
  again: {
    title: 'Send again?',
    message: 'The last try got no answer and may have arrived all the same. Send it once more?',
    ok: 'Send again',
    danger: true,
  },
}

/** For requests that make a new record, of which there would be two. */
export const MAKING = {
  text: 'The service did not answer, so this may have been done all the same. Look whether it is there before you try again.',
  again: {
    title: 'Make another one?',
    message:
      'The last try got no answer and may still come through. Look whether it is there: this would make a second one.',
    ok: 'Make another',
    danger: true,
  },
}
