import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'

const LINE = 18
const HEIGHT = { row: 38, rest: 40, least: 180, most: 420 }

/** Packs words into lines that fit beside a phone's chart. A longer word stands alone, unbroken. */
export function wrapLabel(text: string): string {
  const lines: string[] = []
  for (const word of text.split(' ')) {
    const line = lines.at(-1)
    if (line !== undefined && line.length + 1 + word.length <= LINE) lines[lines.length - 1] = `${line} ${word}`
    else lines.push(word)
  }
  return lines.join('\n')
}

export const barLabel = ({ id, derivativeName }: Trade) => derivativeName || `Trade #${id}`

/** The service's own figure, never an estimate. A missing one counts as neither profit nor loss. */
export const barValue = ({ totalPNL }: Trade) => toNumber(totalPNL)

export const chartHeight = (count: number) =>
  Math.min(HEIGHT.most, Math.max(HEIGHT.least, count * HEIGHT.row + HEIGHT.rest))
