import { h, type FunctionalComponent } from 'vue'

/** Writes a sentence of several parts. Every second part is bold. */
export const BoldWords: FunctionalComponent<{ parts: readonly (string | undefined)[] }> = ({ parts }) =>
  parts.map((part, place) => (place % 2 ? h('strong', part) : part))
BoldWords.props = ['parts']
