/** Lists the first page, the last one and those around the present one. Null stands for pages left out between them. */
export function pageStrip(page: number, last: number): (number | null)[] {
  if (last <= 1) return []
  const from = Math.max(2, page - 2)
  const to = Math.min(last - 1, page + 2)
  const around = Array.from({ length: Math.max(0, to - from + 1) }, (_, place) => from + place)
  const strip: (number | null)[] = [1]
  if (from > 2) strip.push(null)
  strip.push(...around)
  if (to < last - 1) strip.push(null)
  strip.push(last)
  return strip
}

const FEW = 5

/** Lists a few pages, with the present one in their middle where possible. */
export function fewPages(page: number, last: number): number[] {
  const from = Math.max(1, Math.min(page - 2, last - FEW + 1))
  return Array.from({ length: Math.min(FEW, last) }, (_, place) => from + place)
}
