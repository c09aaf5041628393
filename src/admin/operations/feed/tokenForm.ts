import type { FeedAccessToken, FeedTokenForm } from '@/types/marketFeed'

const SECRETS = ['access_token', 'api_key', 'api_secret'] as const

/** Secrets are never filled in. */
export const formOf = (token: FeedAccessToken | null): FeedTokenForm => ({
  name: token?.name ?? '',
  provider_uid: token?.provider_uid ?? '',
  is_active: token?.is_active ?? true,
  access_token: '',
  api_key: '',
  api_secret: '',
})

/** A secret that was left empty stays as it is stored. */
export function changesIn(form: FeedTokenForm) {
  const { name, provider_uid, is_active } = form
  const typed = SECRETS.filter((key) => form[key]).map((key) => [key, form[key]])
  return { name, provider_uid: provider_uid || null, is_active, ...Object.fromEntries(typed) }
}
