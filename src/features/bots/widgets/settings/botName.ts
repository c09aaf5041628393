/**
 * Checks a bot's name by length and characters; empty fails.
 */
export const LONGEST_NAME = 50
export const NAME_CHARACTERS = /^[A-Za-z\d\s()#]+$/

export const botNameValid = (name: string) => name.length <= LONGEST_NAME && NAME_CHARACTERS.test(name)
