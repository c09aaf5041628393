import type { useServerChoice } from './useServerChoice'

/** What a dialog that orders a server knows of its screen. */
export interface OrderingProps {
  server: ReturnType<typeof useServerChoice>
  /** The machines that there are. */
  held: readonly { name: string; cloud_instance?: { name?: string } | null }[]
  busy: boolean
  /** What became of the last try, where the dialog stays to tell it. */
  failure?: { text: string; error: unknown } | null
}
