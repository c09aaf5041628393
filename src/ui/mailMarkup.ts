import DOMPurify from 'dompurify'

const purifier = DOMPurify(window)

/** Makes a whole page of a mail, with its markup and styles, but without scripts, forms and frames. */
export function mailMarkup(html: string): string {
  // Where the sanitiser can't work, it would hand the markup back as it came.
  if (!purifier.isSupported) return ''
  return purifier.sanitize(html, {
    WHOLE_DOCUMENT: true,
    USE_PROFILES: { html: true },
    ADD_TAGS: ['style'],
    FORBID_TAGS: ['form', 'input', 'button', 'textarea', 'select', 'iframe', 'object', 'embed', 'base', 'link', 'meta'],
  })
}
