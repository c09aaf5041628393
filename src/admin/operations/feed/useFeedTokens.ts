import { pathCall } from '@/app/pathCall'
import { always } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { readFirst } from '@/shared/forms/changes'
import { useLoad } from '@/shared/loads/useLoad'
import { useAction } from '@/shared/steps/useAction'
import type { FeedAccessToken } from '@/types/marketFeed'
import { askFeed } from './api'

type TokenStep =
  'POST /admin/market-feed-manager/admin-accounts/:id/refresh-token' | 'DELETE /admin/market-feed-manager/tokens/:id'

const UNKNOWN = 'The access tokens could not be loaded'

const fetchTokens = () => pathCall('GET /admin/market-feed-manager/tokens')

/** Fetches a token as it is now, whatever the list shows. Undefined if the token has been deleted. */
export async function presentToken({ id }: FeedAccessToken): Promise<FeedAccessToken | undefined> {
  return recordsOf((await readFirst(fetchTokens())).tokens).find((token) => token.id === id)
}

/** Loads and changes the brokers' access tokens that the feed uses. */
export function useFeedTokens(edit: (token: FeedAccessToken) => void) {
  const {
    data: tokens,
    loading,
    failed,
    load,
  } = useLoad<readonly FeedAccessToken[] | null>(async () => recordsOf((await askFeed(fetchTokens)).tokens), {
    initial: null,
    report: 'none',
    failureText: UNKNOWN,
  })
  const follow = { record: 'feed token', shows: load }

  const change =
    (path: TokenStep) =>
    ({ id }: FeedAccessToken) =>
      pathCall(path, { at: { id } })

  /** The service only reverses the present state, which somebody else may have reversed already. */
  const toggle = useAction(
    async (shown: FeedAccessToken) => {
      if ((await presentToken(shown))?.is_active !== shown.is_active) return false
      await pathCall('POST /admin/market-feed-manager/tokens/:id/toggle-active', { at: { id: shown.id } })
      return true
    },
    {
      done: (isToggled, { name, is_active }) =>
        isToggled
          ? `Token ${is_active ? 'deactivated' : 'activated'}`
          : ['warning', `"${name}" has changed meanwhile, so it was left as it is. Check what is shown now.`],
      failed: always('Failed to toggle token'),
      ...follow,
    },
  )
  const refresh = useAction(change('POST /admin/market-feed-manager/admin-accounts/:id/refresh-token'), {
    done: 'Token refreshed',
    failed: always('Failed to refresh'),
    ...follow,
  })
  const remove = useAction(change('DELETE /admin/market-feed-manager/tokens/:id'), {
    ask: ({ name }) => ({
      title: 'Delete Token',
      message: `Are you sure you want to delete this access token?\n${name}`,
      danger: true,
    }),
    done: 'Token deleted',
    failed: always('Failed to delete token'),
    ...follow,
  })

  /** The form also sets whether the token is used, so it opens with the present state instead of the list's. */
  const find = useAction(presentToken, {
    reads: 'newest',
    failed: always(UNKNOWN),
    then: (token) => (token ? edit(token) : load()),
  })

  return { tokens, loading, failed, load, toggle, refresh, remove, find }
}

export type FeedTokens = ReturnType<typeof useFeedTokens>
