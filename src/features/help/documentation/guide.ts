import { advice } from './advice'
import { screenGuides } from './screenGuides'

export interface GuideCard {
  icon: string
  title: string
  text?: string
  /** Text between backticks is a command. */
  lines?: readonly string[]
}

export interface GuideSection {
  id: string
  /** The section's name in the jump bar, where the title would be too long. */
  label: string
  icon: string
  title: string
  badge: string
  text: string
  cards: readonly GuideCard[]
  open?: { label: string; icon: string; to: string }
}

export const GUIDE: readonly GuideSection[] = [...screenGuides, ...advice]
