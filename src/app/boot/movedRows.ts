/** When each row came to another place in its list, in the page's own time as events have it. */
const movedAt = new WeakMap<Element, number>()

/**
 * The rows that a list had before these changes. The browser tells only what was added and removed: taken back, the last
 * change first, that leads from the present rows to the former ones.
 */
function rowsBefore(list: Element, changes: readonly MutationRecord[]): Element[] {
  const nodes: Node[] = [...list.childNodes]
  for (const { previousSibling, addedNodes, removedNodes } of [...changes].reverse()) {
    const place = previousSibling ? nodes.indexOf(previousSibling) + 1 : 0
    nodes.splice(place, addedNodes.length, ...removedNodes)
  }
  return nodes.filter((node) => node instanceof Element)
}

/**
 * The rows that stand at another place than before, and new ones in the place of such a row. On another page of a list all
 * rows are new, and none has moved.
 */
function rowsThatMoved(before: readonly Element[], now: readonly Element[]): Element[] {
  const formerRows = new Set(before)
  const presentRows = new Set<Element | undefined>(now)
  return now.filter((row, place) => {
    const rowBefore = before[place]
    return row !== rowBefore && (formerRows.has(row) || presentRows.has(rowBefore))
  })
}

/** A list that draws only the rows in sight numbers them. As it scrolls it exchanges them, and none has moved. */
const drawsRowsInSight = (list: Element) => list.firstElementChild?.hasAttribute('aria-posinset') === true

export function watchRows(): void {
  const watcher = new MutationObserver((changes) => {
    const changed = new Set(changes.map(({ target }) => target))
    for (const list of changed) {
      if (!(list instanceof Element) || !list.matches('tbody, ul') || drawsRowsInSight(list)) continue
      const ownChanges = changes.filter(({ target }) => target === list)
      const moved = rowsThatMoved(rowsBefore(list, ownChanges), [...list.children])
      for (const row of moved) movedAt.set(row, performance.now())
    }
  })
  watcher.observe(document, { childList: true, subtree: true })
}

/** Whether something lies in a row that has come to another place since then. */
export function hasMovedSince(then: number, thing: Element): boolean {
  for (let part: Element | null = thing; part; part = part.parentElement) {
    const time = movedAt.get(part)
    if (time !== undefined && time > then) return true
  }
  return false
}
