/** For what reaches people and can't be called back: how `useAction` speaks of a try without an answer. */
export const SENDING = {
  text: 'The service did not answer, so this may have been sent all the same. Look whether it arrived before you send it again.',
  again: {
    title: 'Send again?',
    message: 'The last try got no answer and may have reached everybody already. Send it once more?',
    ok: 'Send again',
    danger: true,
  },
}
