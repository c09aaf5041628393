const CODES: Record<string, string> = Object.fromEntries(
  `india IN, united states US, united kingdom GB, australia AU, canada CA, germany DE, france FR, japan JP, china CN,
  singapore SG, uae AE, dubai AE, netherlands NL, brazil BR, south africa ZA, new zealand NZ, switzerland CH, sweden SE,
  norway NO, denmark DK, finland FI, italy IT, spain ES, russia RU, south korea KR, hong kong HK, malaysia MY,
  indonesia ID, thailand TH, vietnam VN, philippines PH, pakistan PK, bangladesh BD, sri lanka LK, nepal NP, bhutan BT,
  maldives MV, myanmar MM, afghanistan AF, iran IR, iraq IQ, kuwait KW, oman OM, qatar QA, saudi arabia SA, turkey TR,
  israel IL, egypt EG, nigeria NG, kenya KE, argentina AR, chile CL, colombia CO, mexico MX, poland PL, portugal PT,
  austria AT, belgium BE, ireland IE, czech republic CZ, hungary HU, romania RO, ukraine UA, greece GR, taiwan TW`
    .split(',')
    .map((entry) => [entry.trim().slice(0, -3), entry.trim().slice(-2)]),
)

/** The code point of the first "regional indicator": two of these letters are shown as a flag. */
const REGIONAL_A = 127462

/** The two-letter code of a country that is given by its code or its English name; empty when unknown. */
export function countryCode(text?: string | null): string {
  const place = (text ?? '').trim()
  const code = place.length === 2 ? place.toUpperCase() : CODES[place.toLowerCase()]
  return code && /^[A-Z]{2}$/.test(code) ? code : ''
}

/** A country's flag as an emoji. `CountryFlag` draws flags instead, since some systems show the emoji as letters. */
export const countryFlag = (text?: string | null) =>
  String.fromCodePoint(...[...countryCode(text)].map((letter) => REGIONAL_A + letter.charCodeAt(0) - 65))
