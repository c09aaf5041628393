import type { useServerChoice } from './useServerChoice'

/** What a dialog that orders a server gets from its screen. */
export interface OrderingProps {
  server: ReturnType<typeof useServerChoice>
  /** The machines that already exist. */
  held: readonly { name: string; cloud_instance?: { name?: string } | null }[]
  busy: boolean
  /** Why the last try failed, where the dialog stays open to tell it. */
  failure?: { text: string; error: unknown } | null
}
