/** The device on which a session is used, as its requests tell. */
export interface Device {
  type: 'mobile' | 'telegram' | 'web'
  name: string
  address: string | null
}

const BROWSERS = [
  ['Edg/', 'Edge'],
  ['Firefox/', 'Firefox'],
  ['Chrome/', 'Chrome'],
  ['Safari/', 'Safari'],
] as const

const SYSTEMS = [
  ['Android', 'Android'],
  ['iPhone', 'iPhone'],
  ['Windows', 'Windows'],
  ['Mac OS', 'macOS'],
  ['Linux', 'Linux'],
] as const

export function deviceOf(agent = '', address: string | null = null): Device {
  const known = (names: readonly (readonly [string, string])[]) => names.find(([mark]) => agent.includes(mark))?.[1]
  const system = known(SYSTEMS)
  const name = [known(BROWSERS) ?? 'Browser', system].filter(Boolean).join(' on ')
  return { type: system === 'Android' || system === 'iPhone' ? 'mobile' : 'web', name, address }
}
