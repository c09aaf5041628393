/** The first page, the last one and those around the present one; null stands for pages left out between them. */
export function pageStrip(page: number, last: number): (number | null)[] {
  if (last <= 1) return []
  const from = Math.max(2, page - 2)
  const to = Math.min(last - 1, page + 2)
  const around = Array.from({ length: Math.max(0, to - from + 1) }, (_, place) => from + place)
  return [1, ...(page - 2 > 2 ? [null] : []), ...around, ...(page + 2 < last - 1 ? [null] : []), last]
}

const FEW = 5

/** A few pages with the present one among them, in their middle where it can be. */
export function fewPages(page: number, last: number): number[] {
  const from = Math.max(1, Math.min(page - 2, last - FEW + 1))
  return Array.from({ length: Math.min(FEW, last) }, (_, place) => from + place)
}
