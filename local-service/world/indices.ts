import type { MarketKey } from '@/types/market'

export interface Index {
  key: MarketKey
  name: string
  shortName: string
  /** The index's name in quotes. */
  label: string
  /** The index's name in contracts. */
  symbol: string
  script: string
  level: number
  strikeStep: number
  lotSize: number
  /** The day of the week on which the options expire, Sunday = 0. */
  expiresOn: number
}

export const INDICES: readonly Index[] = [
  {
    key: 'nifty_50',
    name: 'Nifty 50',
    shortName: 'N50',
    label: 'NIFTY',
    symbol: 'NIFTY',
    script: 'NSE:NIFTY50',
    level: 24_600,
    strikeStep: 50,
    lotSize: 75,
    expiresOn: 2,
  },
  {
    key: 'bank_nifty',
    name: 'Bank Nifty',
    shortName: 'BN',
    label: 'BANKNIFTY',
    symbol: 'BANK NIFTY',
    script: 'NSE:NIFTYBANK',
    level: 54_300,
    strikeStep: 100,
    lotSize: 35,
    expiresOn: 3,
  },
  {
    key: 'sensex',
    name: 'Sensex',
    shortName: 'SX',
    label: 'BSE SENSEX',
    symbol: 'SENSEX',
    script: 'BSE:SENSEX',
    level: 80_700,
    strikeStep: 100,
    lotSize: 20,
    expiresOn: 4,
  },
  {
    key: 'nifty_fin_service',
    name: 'Nifty Fin Service',
    shortName: 'NFS',
    label: 'NIFTY FIN SERVICE',
    symbol: 'NIFTY FIN',
    script: 'NSE:NIFTYFIN',
    level: 26_100,
    strikeStep: 50,
    lotSize: 65,
    expiresOn: 2,
  },
  {
    key: 'nifty_mid_select',
    name: 'Nifty Mid Select',
    shortName: 'NMS',
    label: 'NIFTY MID SELECT',
    symbol: 'NIFTY MID',
    script: 'NSE:NIFTYMID',
    level: 12_800,
    strikeStep: 25,
    lotSize: 140,
    expiresOn: 1,
  },
]

export function indexOf(key: string | undefined): Index {
  const [first] = INDICES
  const found = INDICES.find((index) => index.key === key) ?? first
  if (!found) throw new Error('No index')
  return found
}
