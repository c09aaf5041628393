import { readonly, shallowRef } from 'vue'
import { logFailure } from '@/shared/answers/failures'
import type { MarkdownOptions } from './markdown'

const reader = shallowRef<(text: string, options?: MarkdownOptions) => string>()
let loading: Promise<void> | undefined

async function load(): Promise<void> {
  try {
    const { renderMarkdown } = await import('./markdown')
    reader.value = renderMarkdown
  } catch (error) {
    loading = undefined
    logFailure(error)
  }
}

/**
 * Returns what makes markup of Markdown. It is loaded with the first text; from then on, every other text has it at
 * once.
 */
export function useMarkdownReader() {
  loading ??= load()
  return readonly(reader)
}
