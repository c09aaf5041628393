/** Leaves out characters that are easily taken for one another, as "l" and "1". */
const ALPHABET = 'ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz23456789!@#$%'
const LENGTH = 16

export const generatePassword = () =>
  Array.from(crypto.getRandomValues(new Uint32Array(LENGTH)), (random) => ALPHABET[random % ALPHABET.length]).join('')
