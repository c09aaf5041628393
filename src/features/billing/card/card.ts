/** As typed. It is wiped with the dialog that it is typed into, and never logged. */
export interface Card {
  number: string
  /** MM/YY */
  expiry: string
  cvc: string
  name: string
}

export const emptyCard = (): Card => ({ number: '', expiry: '', cvc: '', name: '' })

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

export const isComplete = ({ number, expiry, cvc, name }: Card) =>
  withoutBlanks(number).length >= 12 &&
  /^\d{2}\s*\/\s*\d{2,4}$/.test(expiry.trim()) &&
  cvc.trim().length >= 3 &&
  name.trim().length >= 2

/** The card in the form that the tokeniser takes. */
export const cleanCard = ({ number, expiry, cvc, name }: Card): Card => ({
  number: withoutBlanks(number),
  expiry: expiry.trim(),
  cvc: cvc.trim(),
  name: name.trim(),
})

/** A text from outside that may quote the card, without it. */
export function withoutCard(text: string, card: Card): string {
  const parts = [...Object.values(card), ...Object.values(cleanCard(card))].filter(Boolean)
  return parts.reduce((rest, part) => rest.replaceAll(part, '•••'), text)
}
