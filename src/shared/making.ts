/** For what makes something that would be there a second time: how `useAction` speaks of a try without an answer. */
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
