/** When each row last came to another place in its list, on the clock of `performance.now()`, which events use too. */
const movedAt = new WeakMap<Element, number>()

/**
 * Works out the rows that a list had before these changes. The browser tells only what was added and removed, so the
 * changes are undone, the last one first.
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
 * Finds the rows that stand at another place than before, and new rows that took the place of such a row. On another
 * page of a list all rows are new, and none counts as moved.
 */
function rowsThatMoved(before: readonly Element[], now: readonly Element[]): Element[] {
  const formerRows = new Set(before)
  const presentRows = new Set<Element | undefined>(now)
  return now.filter((row, place) => {
    const rowBefore = before[place]
    return row !== rowBefore && (formerRows.has(row) || presentRows.has(rowBefore))
  })
}

/**
 * Tells whether a list draws only the rows in sight, which it numbers. As it scrolls it exchanges them, and none counts
 * as moved.
 */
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

/** Tells whether something lies in a row that has come to another place since `then`. */
export function hasMovedSince(then: number, thing: Element): boolean {
  for (let part: Element | null = thing; part; part = part.parentElement) {
    const time = movedAt.get(part)
    if (time !== undefined && time > then) return true
  }
  return false
}
