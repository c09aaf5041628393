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

/** What makes markup of Markdown. It is loaded with the first text; once there, every other text has it at once. */
export function useMarkdownReader() {
  loading ??= load()
  return readonly(reader)
}
