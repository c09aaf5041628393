import { h, type FunctionalComponent } from 'vue'
import { formatMoney, money } from '@/shared/formats/formatters'
import { signTone, wholeSignTone, wholeTone, type Tone } from '@/shared/formats/tones'

/** A piece of a line: plain text, or text with a colour that says whether it is good or bad. */
export type Phrase = string | { text: string; tone?: Tone; color?: string }

export const gain = (text: string): Phrase => ({ text, tone: 'profit' })
export const loss = (text: string): Phrase => ({ text, tone: 'loss' })

/** An amount with its sign, and the tone that fits it. */
export const signedFine = (amount: unknown) => ({ value: money.signedFine(amount), tone: signTone(amount) })
export const signedWhole = (amount: unknown) => ({ value: money.signedWhole(amount), tone: wholeSignTone(amount) })
/** Writes a loss that is given as a number above zero. */
export const fall = (amount: number) => ({
  value: formatMoney(-amount, { decimals: 0, minus: '−' }),
  tone: wholeTone(-amount),
})

/** Mixes a colour with that of the text, so that it can be read on light and on dark ground. */
const readable = (color: string) => ({ color: `color-mix(in srgb, ${color} 50%, var(--ink))` })

/** The pieces of a line, with a blank between each two. */
export const PhraseLine: FunctionalComponent<{ phrases: readonly Phrase[] }> = ({ phrases }) =>
  phrases.flatMap((phrase, place) => {
    const before = place ? ' ' : ''
    if (typeof phrase === 'string') return before + phrase
    const { text, tone, color } = phrase
    return [before, h('span', { class: tone, style: color && readable(color) }, text)]
  })
PhraseLine.props = ['phrases']
