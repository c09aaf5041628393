/** When each row came to its place in a list whose rows have moved. On another page all are new, and none has. */
const arrivals = new WeakMap<Node, number>()

/** What a list held before these changes, the last of which comes first. */
function formerRows(list: Element, changes: readonly MutationRecord[]): Node[] {
  const nodes: Node[] = [...list.childNodes]
  for (const { target, previousSibling, addedNodes, removedNodes } of changes) {
    const place = previousSibling ? nodes.indexOf(previousSibling) + 1 : 0
    if (target === list) nodes.splice(place, addedNodes.length, ...removedNodes)
  }
  // A list that draws only the rows in sight numbers them: it exchanges them while it scrolls, and none has moved.
  return nodes.filter((node) => node instanceof Element && !node.hasAttribute('aria-posinset'))
}

export function watchRows(): void {
  const watcher = new MutationObserver((changes) => {
    changes.reverse()
    for (const list of new Set(changes.map(({ target }) => target))) {
      if (!(list instanceof Element && list.matches('tbody, ul'))) continue
      const former = formerRows(list, changes)
      Array.from(list.children, (row, place) => {
        const before = former[place]
        if (before === row) return
        if (before?.parentNode === list || former.includes(row)) arrivals.set(row, performance.now())
      })
    }
  })
  watcher.observe(document, { childList: true, subtree: true })
}

/** Whether this lies in a row that has come to its place since then. */
export function hasMovedSince(then: number, thing: Element): boolean {
  for (let one: Element | null = thing; one; one = one.parentElement)
    if ((arrivals.get(one) ?? -Infinity) > then) return true
  return false
}
