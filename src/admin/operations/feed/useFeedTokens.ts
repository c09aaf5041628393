import { pathCall } from '@/app/pathCall'
import { useAction } from '@/shared/useAction'
import { useLoad } from '@/shared/useLoad'
import type { FeedAccessToken } from '@/types/marketFeed'
import { askFeed } from './api'

type TokenStep =
  | `POST /admin/market-feed-manager/${'tokens/:id/toggle-active' | 'admin-accounts/:id/refresh-token'}`
  | 'DELETE /admin/market-feed-manager/tokens/:id'

/** The brokers' access tokens that the feed uses. */
export function useFeedTokens() {
  const {
    data: tokens,
    loading,
    failed,
    load,
  } = useLoad<FeedAccessToken[] | null>(
    async () => (await askFeed(() => pathCall('GET /admin/market-feed-manager/tokens'))).tokens ?? [],
    { initial: null, report: 'none', failureText: 'The access tokens could not be loaded' },
  )
  const follow = { then: () => load(), recheck: () => load() }

  const change =
    (path: TokenStep) =>
    ({ id }: FeedAccessToken) =>
      pathCall(path, { at: { id } })

  const toggle = useAction(change('POST /admin/market-feed-manager/tokens/:id/toggle-active'), {
    done: (_, { is_active }) => `Token ${is_active ? 'deactivated' : 'activated'}`,
    failed: () => 'Failed to toggle token',
    ...follow,
  })
  const refresh = useAction(change('POST /admin/market-feed-manager/admin-accounts/:id/refresh-token'), {
    done: 'Token refreshed',
    failed: () => 'Failed to refresh',
    ...follow,
  })
  const remove = useAction(change('DELETE /admin/market-feed-manager/tokens/:id'), {
    ask: ({ name }) => ({
      title: 'Delete Token',
      message: `Are you sure you want to delete this access token?\n${name}`,
      danger: true,
    }),
    done: 'Token deleted',
    failed: () => 'Failed to delete token',
    ...follow,
  })

  return { tokens, loading, failed, load, toggle, refresh, remove }
}

export type FeedTokens = ReturnType<typeof useFeedTokens>
