import type { FeedAccessToken, FeedTokenForm } from '@/types/marketFeed'

const SECRETS = ['access_token', 'api_key', 'api_secret'] as const

/** Fills the form from a token, but leaves its secrets empty. */
export const formOf = (token: FeedAccessToken | null): FeedTokenForm => ({
  name: token?.name ?? '',
  provider_uid: token?.provider_uid ?? '',
  is_active: token?.is_active ?? true,
  access_token: '',
  api_key: '',
  api_secret: '',
})

/** Leaves out empty secrets, so that the stored ones stay. */
export function changesIn(form: FeedTokenForm) {
  const { name, provider_uid, is_active } = form
  const typed = SECRETS.filter((key) => form[key]).map((key) => [key, form[key]])
  return { name, provider_uid: provider_uid || null, is_active, ...Object.fromEntries(typed) }
}
