import { onScopeDispose, watch } from 'vue'
import { getRealtimeClient, type RealtimeChannel } from './realtime'

type Handlers = Record<string, (payload: never) => void>

interface ChannelOptions {
  /** Open to everyone, rather than to its owner. */
  public?: boolean
  /** Called at each joining: what happened before it, as during a broken line, was told to nobody. */
  joined?: () => void
}

/**
 * Follows a channel, or several, for as long as the screen lives and `names` gives any. Of a changed list only the new
 * ones are joined and only the missing ones left. All are joined again when the connection is replaced.
 */
export function useChannel(
  names: () => string | string[] | null,
  handlers: Handlers,
  options: ChannelOptions = {},
): void {
  const held = new Map<string, RealtimeChannel>()

  function leaveAllBut(wanted: Set<string>): void {
    for (const [name, channel] of held) {
      if (wanted.has(name)) continue
      channel.leave()
      held.delete(name)
    }
  }

  watch(
    [getRealtimeClient, () => new Set([names() ?? []].flat())] as const,
    ([client, wanted], [formerClient]) => {
      leaveAllBut(client === formerClient ? wanted : new Set())
      if (!client) return
      for (const name of wanted) {
        if (held.has(name)) continue
        const channel = options.public ? client.channel(name) : client.private(name)
        held.set(name, channel)
        for (const [event, handler] of Object.entries(handlers)) channel.listen(event, handler)
        if (options.joined) channel.onJoined(options.joined)
      }
    },
    { immediate: true },
  )
  onScopeDispose(() => leaveAllBut(new Set()))
}
