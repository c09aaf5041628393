import DOMPurify from 'dompurify'
import { marked } from 'marked'
import { isWebAddress } from '@/shared/links'

const purifier = DOMPurify(window)

purifier.addHook('afterSanitizeAttributes', (node) => {
  // Where it is too wide it scrolls by itself, which has to be possible without a pointer too.
  if (['PRE', 'TABLE'].includes(node.tagName)) node.setAttribute('tabindex', '0')
  if (node.tagName !== 'A' || !isWebAddress(node.getAttribute('href'))) return
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'noopener noreferrer')
})

export interface MarkdownOptions {
  /** Gives the headings of the first four levels ids that follow their order and their texts. */
  headingIds?: boolean
}

/** Markup that is safe to show: no scripts, styles, forms or frames; outside links open in a new tab. */
export function renderMarkdown(text: string, { headingIds = false }: MarkdownOptions = {}): string {
  // Where it can't work, the sanitiser would hand the markup back as it came.
  if (!purifier.isSupported) return ''
  const html = marked.parse(text, { async: false, gfm: true, breaks: true })
  const clean = purifier.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select'],
    FORBID_ATTR: ['style', 'id', 'class'],
  })
  return headingIds ? withHeadingIds(clean) : clean
}

function withHeadingIds(html: string): string {
  let number = 0
  return html.replace(/<h([1-4])>(.*?)<\/h\1>/g, (_, level: string, content: string) => {
    number += 1
    return `<h${level} id="heading-${number}-${slugOf(content)}">${content}</h${level}>`
  })
}

const SLUG_LENGTH = 50

const slugOf = (content: string) =>
  content
    .replace(/<[^>]*>/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9_\s-]/g, '')
    .replace(/\s+/g, '-')
    .slice(0, SLUG_LENGTH)
