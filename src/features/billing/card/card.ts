/** A card as it is typed. The card is wiped when its dialog closes, and never logged. */
export interface Card {
  number: string
  /** MM/YY */
  expiry: string
  cvc: string
  name: string
}

export const emptyCard = (): Card => ({ number: '', expiry: '', cvc: '', name: '' })

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

const RULES: readonly (readonly [what: string, isGiven: (card: Card) => boolean])[] = [
  ['card number', ({ number }) => withoutBlanks(number).length >= 12],
  ['expiry (MM/YY)', ({ expiry }) => /^\d{2}\s*\/\s*\d{2,4}$/.test(expiry.trim())],
  ['CVC', ({ cvc }) => cvc.trim().length >= 3],
  ['name on card', ({ name }) => name.trim().length >= 2],
]

/** Names what still has to be entered or corrected before the card can pay. */
export const missingIn = (card: Card): string[] => RULES.flatMap(([what, isGiven]) => (isGiven(card) ? [] : what))

/** Puts the slash into an expiry date while it is typed. */
export const withSlash = (expiry: string) => expiry.replace(/^(\d\d)(\d)/, '$1/$2')

/** The card in the form that the tokeniser takes. */
export const cleanCard = ({ number, expiry, cvc, name }: Card): Card => ({
  number: withoutBlanks(number),
  expiry: expiry.trim(),
  cvc: cvc.trim(),
  name: name.trim(),
})

/** Blanks the card's details in a text from outside that may quote them. */
export function withoutCard(text: string, card: Card): string {
  const parts = [...Object.values(card), ...Object.values(cleanCard(card))].filter(Boolean)
  return parts.reduce((rest, part) => rest.replaceAll(part, '•••'), text)
}
