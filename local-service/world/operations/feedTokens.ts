import type { FeedAccessToken } from '@/types/marketFeed'
import { isoText } from '../calendar'

const HOUR = 3_600_000
/** Milliseconds for which a broker's token is valid: a day. */
const TOKEN_LIFE = 24 * HOUR
/** Calls that a token allows. */
const CALLS = 500

/** A broker's account by which the feed reads prices. Its secrets are not kept at all. */
export interface FeedToken {
  id: number
  name: string
  uid: string | null
  isActive: boolean
  hasToken: boolean
  renewedAt: number
  /** How many of its allowed calls the token has used. */
  calls: number
}

export const usualTokens = (now: number): FeedToken[] => [
  {
    id: 1,
    name: 'Feed account 1',
    uid: 'FD1042',
    isActive: true,
    hasToken: true,
    renewedAt: now - 3 * HOUR,
    calls: 180,
  },
  {
    id: 2,
    name: 'Feed account 2',
    uid: 'FD2042',
    isActive: true,
    hasToken: true,
    renewedAt: now - 3 * HOUR,
    calls: 310,
  },
  {
    id: 3,
    name: 'Reserve account',
    uid: 'FD3042',
    isActive: false,
    hasToken: true,
    renewedAt: now - 30 * HOUR,
    calls: 0,
  },
]

export const isValid = ({ hasToken, renewedAt }: FeedToken, now: number) => hasToken && now - renewedAt < TOKEN_LIFE

export const toFeedToken = (token: FeedToken, now: number): FeedAccessToken => ({
  id: token.id,
  name: token.name,
  provider_uid: token.uid,
  is_active: token.isActive,
  is_valid: isValid(token, now),
  has_token: token.hasToken,
  rate_limit: token.hasToken ? { remaining: CALLS - token.calls, limit: CALLS } : null,
  last_updated: isoText(token.renewedAt),
})
