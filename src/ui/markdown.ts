import DOMPurify from 'dompurify'
import { marked } from 'marked'
import { isWebAddress } from '@/shared/links'

const purifier = DOMPurify(window)

purifier.addHook('afterSanitizeAttributes', (node) => {
  if (node.tagName !== 'A' || !isWebAddress(node.getAttribute('href'))) return
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'noopener noreferrer')
})

/** Markup that is safe to show: no scripts, styles, forms or frames; outside links open in a new tab. */
export function renderMarkdown(text: string): string {
  // Where it can't work, the sanitiser would hand the markup back as it came.
  if (!purifier.isSupported) return ''
  const html = marked.parse(text, { async: false, gfm: true, breaks: true })
  return purifier.sanitize(html, {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select'],
    FORBID_ATTR: ['style', 'id', 'class'],
  })
}
