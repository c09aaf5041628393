import type { Tone } from '@/shared/formats/tones'

/** One of a report's main figures. */
export interface ReportCard {
  label: string
  value: string | number
  tone?: Tone
  icon?: string
  /** Stands beside the label and tells what the value counts. */
  badge?: string
  /** Explains the label. */
  hint?: string
  /** The colour of the card's edge. */
  edge?: Tone
  /** Stand below the value, one after the other. */
  notes?: readonly { text: string; tone?: Tone; icon?: string; ownLine?: boolean }[]
  /** A bar along the foot, in percent. */
  meter?: { value: number; tone?: Tone }
}
