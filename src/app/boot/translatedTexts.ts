/** What Vue asks a text for before it writes into it, takes it away or puts something beside it. */
const TOUCHED = ['nodeValue', 'parentNode', 'nextSibling', 'previousSibling'] as const

/** For so many milliseconds after a change, translations of what stood there before may arrive. */
const LATE = 3000

const isTranslation = (node?: Node | null): node is Element => node instanceof Element && node.tagName === 'FONT'

/** Puts the text of each known translation back. */
const returns = new WeakMap<Node, () => void>()

/** Puts a text back in the place of its translation as soon as Vue touches it. */
function returnWhenTouched(text: Text, translation: Element): void {
  const putBack = () => {
    for (const name of TOUCHED) Reflect.deleteProperty(text, name)
    // Edge moves the text into the translation, and what stands beside it too.
    translation.replaceWith(...(translation.contains(text) ? translation.childNodes : [text]))
    return text
  }
  for (const name of TOUCHED) {
    Object.defineProperty(text, name, {
      configurable: true,
      get: () => putBack()[name],
      set: (value: string) => {
        text.data = value
        putBack()
      },
    })
  }
  returns.set(translation, putBack)
}

/** Vue also puts things in front of a text, or moves it, without a question. */
function returnBeforeInserts(): void {
  const insert = Node.prototype.insertBefore
  Node.prototype.insertBefore = function <T extends Node>(node: T, next: Node | null): T {
    // Asking for the parent puts translated texts back.
    void node.parentNode
    void next?.parentNode
    return insert.call(this, node, next) as T
  }
}

/**
 * Keeps figures moving on a page that the browser translates. Chrome puts a `font` element in the place of each text,
 * while Vue goes on writing into the text that has gone, and fails where it puts something in front of it. A text that
 * has come back is translated anew.
 */
export function translatedTextsBoot(): void {
  const rewritten = new WeakSet<Node>()
  /** Parts where a translation holds copies of other elements, since the other language orders the words anew. */
  const reordered = new WeakSet<Node>()
  let isTranslated = false

  /** Puts back all texts around a change if a copy might keep what stood there before. */
  function returnCopied(changed: Node): void {
    for (let part: Node | null = changed; part; part = part.parentNode) {
      if (!reordered.delete(part)) continue
      for (const translation of (part as Element).querySelectorAll('font')) returns.get(translation)?.()
    }
  }

  const watcher = new MutationObserver((changes) => {
    for (const change of changes) {
      const { target } = change
      // Reading more of a change costs time wherever many prices move.
      if (change.type === 'characterData') {
        rewritten.add(target)
        if (isTranslated) returnCopied(target)
        continue
      }
      const text = change.removedNodes[0]
      if (!isTranslated && !(text instanceof Text)) continue
      const added = change.addedNodes[0]
      // The translation is put in the place of the text or beside it, before the text is taken out.
      const places = [added, change.previousSibling, change.nextSibling]
      const translation = places.filter(isTranslation).find((one) => !returns.has(one))
      if (!(text instanceof Text) || !translation) {
        if (isTranslated && !isTranslation(added)) returnCopied(target)
        continue
      }
      if (!isTranslated) returnBeforeInserts()
      isTranslated = true
      returnWhenTouched(text, translation)
      const isRewritten = rewritten.delete(text)
      if (translation.contains(text)) continue
      if (translation.querySelector(':not(font)')) reordered.add(target)
      // The text may have changed while its translation was on the way, even more than once.
      if (!isRewritten) continue
      void text.parentNode
      setTimeout(() => void text.parentNode, LATE)
    }
  })
  watcher.observe(document, { childList: true, characterData: true, subtree: true })
}
