import DOMPurify from 'dompurify'
import { Marked } from 'marked'
import { isWebAddress, linkAddress } from '@/shared/outside/links'

/** Nothing that loads by itself: it would tell whoever wrote it who reads, when and from where. */
const ALLOWED_TAGS =
  'a b blockquote br code dd del details div dl dt em h1 h2 h3 h4 h5 h6 hr i kbd li ol p pre s span strong sub summary sup table tbody td th thead tr u ul'

/** A picture reads as a link to it. */
const reader = new Marked({
  gfm: true,
  breaks: true,
  walkTokens: (token) => {
    if (token.type !== 'image') return
    const text = String(token.text || token.href)
    token.type = 'link'
    token.tokens = [{ type: 'text', raw: text, text }]
  },
})

const purifier = DOMPurify(window)

purifier.addHook('afterSanitizeAttributes', (node) => {
  // Where it is too wide it scrolls by itself, which has to be possible without a pointer too.
  if (['PRE', 'TABLE'].includes(node.tagName)) node.setAttribute('tabindex', '0')
  if (node.tagName !== 'A') return
  const address = node.getAttribute('href')
  if (!address?.startsWith('#') && !linkAddress(address)) node.removeAttribute('href')
  if (!isWebAddress(address)) return
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'noopener noreferrer')
})

export interface MarkdownOptions {
  /** Gives the headings of the first four levels ids that follow their order and their texts. */
  headingIds?: boolean
}

/** Markup that is safe to show: text, links, lists, tables and code. Outside links open in a new tab. */
export function renderMarkdown(text: string, { headingIds = false }: MarkdownOptions = {}): string {
  // Where it can't work, the sanitiser would hand the markup back as it came.
  if (!purifier.isSupported) return ''
  const html = reader.parse(text, { async: false })
  const clean = purifier.sanitize(html, {
    ALLOWED_TAGS: ALLOWED_TAGS.split(' '),
    ALLOWED_ATTR: ['href', 'title', 'align', 'colspan', 'rowspan', 'start', 'open'],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
  })
  return headingIds ? withHeadingIds(clean) : clean
}

/** By elements, not by text: what looks like a heading inside an attribute is none. */
function withHeadingIds(html: string): string {
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  const headings = [...body.querySelectorAll('h1, h2, h3, h4')].filter(({ attributes }) => !attributes.length)
  headings.forEach((heading, place) => (heading.id = `heading-${place + 1}-${slugOf(heading.innerHTML)}`))
  return body.innerHTML
}

const SLUG_LENGTH = 50

const slugOf = (content: string) =>
  content
    .replace(/<[^>]*>/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9_\s-]/g, '')
    .replace(/\s+/g, '-')
    .slice(0, SLUG_LENGTH)
