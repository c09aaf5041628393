import { watch } from 'vue'
import { getRealtimeClient } from './realtime'

type Handlers = Record<string, (payload: never) => void>

interface ChannelOptions {
  /** Open to everyone, rather than to its owner. */
  public?: boolean
  /** Called at each joining: what happened before it, as during a broken line, was told to nobody. */
  joined?: () => void
}

/**
 * Follows a channel for as long as the screen lives and `name` gives one. It joins again when the connection is
 * replaced, and leaves what it joined.
 */
export function useChannel(name: () => string | null, handlers: Handlers, options: ChannelOptions = {}): void {
  watch(
    [getRealtimeClient, name],
    ([client, channel], _, onCleanup) => {
      if (!client || !channel) return
      const joined = options.public ? client.channel(channel) : client.private(channel)
      for (const [event, handler] of Object.entries(handlers)) joined.listen(event, handler)
      if (options.joined) joined.onJoined(options.joined)
      onCleanup(joined.leave)
    },
    { immediate: true },
  )
}
