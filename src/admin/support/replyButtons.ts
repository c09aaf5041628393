import { linkAddress } from '@/shared/outside/links'
import type { ActionButton } from '@/types/support'

/** A reply button that is being written. What was typed for the other type stays, and isn't sent. */
export interface ActionButtonEntry {
  text: string
  type: 'url' | 'callback'
  url: string
  callback: string
}

export const MOST_IN_ROW = 2

export const newEntry = (): ActionButtonEntry => ({ text: '', type: 'callback', url: '', callback: '' })

/** Makes the button that is sent; none if the caption or the value is missing. */
function toButton({ text, type, ...values }: ActionButtonEntry): ActionButton[] {
  const caption = text.trim()
  const value = values[type].trim()
  return caption && value ? [{ text: caption, [type]: value }] : []
}

/** The rows as they are sent, without unfinished buttons. */
export const buttonRows = (rows: ActionButtonEntry[][]): ActionButton[][] =>
  rows.map((row) => row.flatMap(toButton)).filter((row) => row.length)

/** Tells whether an address was typed that nobody could open. */
export const isDeadLink = ({ type, url }: ActionButtonEntry) =>
  type === 'url' && url.trim() !== '' && !linkAddress(url.trim())
