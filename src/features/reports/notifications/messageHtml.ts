import DOMPurify from 'dompurify'
import { isWebAddress } from '@/shared/outside/links'

/** Markup of messages: a few inline tags and lists. Whatever stands in other tags stays, as text. */
const ALLOWED_TAGS = ['a', 'b', 'br', 'code', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul']

const purifier = DOMPurify(window)

purifier.addHook('uponSanitizeAttribute', (node, attribute) => {
  attribute.keepAttr =
    node.tagName === 'A'
      ? attribute.attrName === 'href' && isWebAddress(attribute.attrValue)
      : attribute.attrName === 'class'
})
purifier.addHook('afterSanitizeAttributes', (node) => {
  if (node.tagName !== 'A') return
  node.setAttribute('rel', 'noopener noreferrer')
  node.setAttribute('target', '_blank')
})

const escaped = (text: string) => {
  const box = document.createElement('div')
  box.textContent = text
  return box.innerHTML
}

export function sanitizeMessageHtml(message: string | null | undefined): string {
  if (!message) return ''
  if (!purifier.isSupported) return escaped(message)
  return purifier.sanitize(message.replace(/\r\n|\r|\n/g, '<br>'), {
    ALLOWED_TAGS,
    ALLOWED_ATTR: ['href', 'class'],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    FORBID_CONTENTS: [],
  })
}
