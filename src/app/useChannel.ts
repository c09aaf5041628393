import { onScopeDispose, watch } from 'vue'
import { getRealtimeClient, isRealtimeConnected, type RealtimeChannel, type RealtimeClient } from './realtime'

type Handlers = Record<string, (payload: never) => void>

interface ChannelOptions {
  /** Whether the channel is open to everyone, rather than to its owner. */
  public?: boolean
  /** Called each time a channel has been joined. Nobody was told what happened before that, as during a broken line. */
  joined?: (name: string) => void
}

/**
 * How many channels are opened at the same time. Each private one costs a request, and other requests have to get
 * through as well.
 */
const AT_ONCE = 4

/**
 * Follows one channel or several, for as long as the screen lives and `names` gives any. When the list changes, only
 * new channels are joined, in its order, and only missing ones left. When the connection is replaced, all are joined
 * again.
 */
export function useChannel(
  names: () => string | string[] | null,
  handlers: Handlers,
  options: ChannelOptions = {},
): void {
  const held = new Map<string, RealtimeChannel>()
  const opening = new Set<string>()
  let waiting: string[] = []

  function leaveAllBut(wanted: Set<string>): void {
    for (const [name, channel] of held) {
      if (wanted.has(name)) continue
      channel.leave()
      held.delete(name)
      opening.delete(name)
    }
  }

  function join(client: RealtimeClient, name: string): void {
    const settle = () => {
      if (opening.delete(name)) joinNext(client)
    }
    opening.add(name)
    const channel = options.public ? client.channel(name) : client.private(name)
    held.set(name, channel)
    for (const [event, handler] of Object.entries(handlers)) channel.listen(event, handler)
    channel.listen('.pusher:subscription_error', settle).onJoined(() => {
      options.joined?.(name)
      settle()
    })
  }

  function joinNext(client: RealtimeClient): void {
    while (opening.size < AT_ONCE) {
      const name = waiting.shift()
      if (name === undefined) return
      join(client, name)
    }
  }

  watch(
    [getRealtimeClient, () => new Set([names() ?? []].flat())] as const,
    ([client, wanted], [formerClient]) => {
      leaveAllBut(client === formerClient ? wanted : new Set())
      waiting = [...wanted].filter((name) => !held.has(name))
      if (client) joinNext(client)
    },
    { immediate: true },
  )

  /**
   * A line that comes back opens all held channels at the same time. So only the first few stay held while it is
   * broken, and the others wait to be joined after them.
   */
  watch(isRealtimeConnected, (isConnected) => {
    if (isConnected) return
    const kept = [...held.keys()].slice(0, AT_ONCE)
    waiting = [...held.keys()].slice(AT_ONCE).concat(waiting)
    leaveAllBut(new Set(kept))
    for (const name of kept) opening.add(name)
  })
  onScopeDispose(() => {
    waiting = []
    leaveAllBut(new Set())
  })
}
