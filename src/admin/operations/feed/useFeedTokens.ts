import { useAction } from '@/shared/useAction'
import { useLoad } from '@/shared/useLoad'
import type { FeedAccessToken } from '@/types/marketFeed'
import { askFeed, tellFeed } from './api'

/** The brokers' access tokens that the feed uses. */
export function useFeedTokens() {
  const {
    data: tokens,
    loading,
    failed,
    load,
  } = useLoad<FeedAccessToken[] | null>(
    async () => (await askFeed<{ tokens?: FeedAccessToken[] }>('/tokens')).tokens ?? [],
    { initial: null, report: 'none', failureText: 'The access tokens could not be loaded' },
  )
  const follow = { then: () => load(), recheck: () => load() }

  const toggle = useAction(({ id }: FeedAccessToken) => tellFeed(`/tokens/${id}/toggle-active`), {
    done: (_, { is_active }) => `Token ${is_active ? 'deactivated' : 'activated'}`,
    failed: () => 'Failed to toggle token',
    ...follow,
  })
  const refresh = useAction(({ id }: FeedAccessToken) => tellFeed(`/admin-accounts/${id}/refresh-token`), {
    done: 'Token refreshed',
    failed: () => 'Failed to refresh',
    ...follow,
  })
  const remove = useAction(({ id }: FeedAccessToken) => tellFeed(`/tokens/${id}`, {}, 'delete'), {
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
