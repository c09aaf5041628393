import DOMPurify from 'dompurify'
import { Marked } from 'marked'
import { isWebAddress, linkAddress } from '@/shared/outside/links'

/** No tag here loads anything by itself: a picture would tell its author who reads the text, when and from where. */
const ALLOWED_TAGS =
  'a b blockquote br code dd del details div dl dt em h1 h2 h3 h4 h5 h6 hr i kbd li ol p pre s span strong sub summary sup table tbody td th thead tr u ul'

/** Turns Markdown into markup. A picture becomes a link to it. */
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
  // A table or code that is too wide scrolls by itself, which has to be possible with the keyboard too.
  if (['PRE', 'TABLE'].includes(node.tagName)) node.setAttribute('tabindex', '0')
  if (node.tagName !== 'A') return
  const address = node.getAttribute('href')
  if (!address?.startsWith('#') && !linkAddress(address)) node.removeAttribute('href')
  if (!isWebAddress(address)) return
  node.setAttribute('target', '_blank')
  node.setAttribute('rel', 'noopener noreferrer')
})

export interface MarkdownOptions {
  /** Whether the headings of the first four levels get ids, made of their order and their texts. */
  headingIds?: boolean
}

/** Makes markup that is safe to show: text, links, lists, tables and code. Links to other sites open in a new tab. */
export function renderMarkdown(text: string, { headingIds = false }: MarkdownOptions = {}): string {
  // Where the sanitiser can't work, it would hand the markup back as it came.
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

/** Looks for headings among the elements, since text inside an attribute may look like one. */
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
