import DOMPurify from 'dompurify'
import { isWebAddress } from '@/shared/outside/links'

/** The tags that messages may use. Of other tags only the text inside stays. */
const ALLOWED_TAGS = ['a', 'b', 'br', 'code', 'div', 'em', 'i', 'li', 'ol', 'p', 'span', 'strong', 'u', 'ul']

const purifier = DOMPurify(window)

purifier.addHook('uponSanitizeAttribute', (node, attribute) => {
  const { attrName, attrValue } = attribute
  if (node.tagName === 'A') attribute.keepAttr = attrName === 'href' && isWebAddress(attrValue)
  else attribute.keepAttr = attrName === 'class'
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
