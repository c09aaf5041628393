/** What Vue asks a text for before it writes into it, takes it away or puts something beside it. */
const TOUCHED = ['nodeValue', 'parentNode', 'nextSibling', 'previousSibling'] as const

/** For so many milliseconds after a change, translations of what stood there before may arrive. */
const LATE = 3000

const isTranslation = (node?: Node | null): node is Element => node instanceof Element && node.tagName === 'FONT'

/** Puts the text of each known translation back. */
const returns = new WeakMap<Node, () => void>()

/** Texts that have changed since their last translation, or before their first. */
const rewritten = new WeakSet<Node>()

/** Parts where one translation holds words of several texts, since the other language orders them anew. */
const reordered = new WeakSet<Node>()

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
      // The watcher below sees a text change only while it stands on the page.
      set: (value: string) => {
        putBack().data = value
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

/** Puts back all texts around a change if one of their translations might go on showing what stood there before. */
function returnReordered(changed: Node): void {
  // Asking a text itself for its parent would put it back.
  for (let part = changed instanceof Element ? changed : changed.parentElement; part; part = part.parentElement) {
    if (!reordered.delete(part)) continue
    for (const translation of part.querySelectorAll('font')) returns.get(translation)?.()
  }
}

/** Sees to it that a text, which has just been translated, can still change. */
function follow(text: Text, translation: Element, parent: Node): void {
  returnWhenTouched(text, translation)
  const isRewritten = rewritten.delete(text)
  if (translation.contains(text)) {
    // Edge keeps the text and writes into it. Vue would look in vain for other things that were moved along with it.
    if (translation.childNodes.length > 1) void text.parentNode
    return
  }
  // The words of an empty translation stand in another one. Other elements in a translation are copies of its neighbours.
  if (!translation.textContent || translation.querySelector(':not(font)')) reordered.add(parent)
  if (!isRewritten) return
  // The text may have changed while its translation was on the way, even more than once.
  void text.parentNode
  setTimeout(() => void text.parentNode, LATE)
}

/**
 * Keeps figures moving on a page that the browser translates. Chrome puts a `font` element in the place of each text,
 * while Vue goes on writing into the text that has gone, and fails where it puts something in front of it. A text that
 * has come back is translated anew.
 */
export function translatedTextsBoot(): void {
  let isTranslated = false

  const watcher = new MutationObserver((changes) => {
    for (const { type, target, removedNodes, addedNodes, previousSibling, nextSibling } of changes) {
      const text = removedNodes[0]
      // The translation is put in the place of the text or beside it, before the text is taken out.
      const places = [addedNodes[0], previousSibling, nextSibling]
      const translation = places.filter(isTranslation).find((one) => !returns.has(one))
      if (text instanceof Text && translation) {
        if (!isTranslated) returnBeforeInserts()
        isTranslated = true
        follow(text, translation, target)
        continue
      }
      if (type === 'characterData') rewritten.add(target)
      // A new translation changes nothing of what the page says.
      if (isTranslated && !isTranslation(addedNodes[0])) returnReordered(target)
    }
  })
  watcher.observe(document, { childList: true, characterData: true, subtree: true })
}
