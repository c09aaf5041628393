import type { ChartLine, ChartMark } from './chart'
import { beside, type Box, type Side } from './labelPlaces'
import { isInside, labelSize, type Plot, type PlotLabel } from './plot'

/** How far the label of a mark may stand from it where lines are in the way, in pixels. */
const AWAY = [0, 12, 24, 40, 60, 80]
/** Where along a horizontal line its label may stand if neither end is free, as shares of the line's length. */
const ALONG = [0.75, 0.5, 0.25]

export function lineShapes(plot: Plot) {
  const { chart, look } = plot
  return (chart.lines ?? []).flatMap((line) => {
    const shape = lineEnds(plot, line)
    if (!shape) return []
    const { color = '--ink-3', dashed = true } = line
    return {
      type: 'line' as const,
      shape,
      style: { stroke: look.color(color), lineWidth: 1, lineDash: dashed ? [4, 4] : undefined },
    }
  })
}

/** Finds where a line begins and ends. Undefined if it lies outside of the part that is zoomed to. */
function lineEnds({ api, area }: Plot, { x, y }: ChartLine) {
  const right = area.x + area.width
  const bottom = area.y + area.height
  const [left = 0, top = 0] = api.coord([x ?? NaN, y ?? NaN])
  if (y === undefined) {
    const isOutside = left < area.x || left > right
    return isOutside ? undefined : { x1: left, x2: left, y1: area.y, y2: bottom }
  }
  const isOutside = top < area.y || top > bottom
  return isOutside ? undefined : { x1: area.x, x2: right, y1: top, y2: top }
}

export function lineLabels({ api, area, chart, look }: Plot): PlotLabel[] {
  return (chart.lines ?? []).flatMap(({ x, y, label, color = '--ink-2' }) => {
    if (!label) return []
    const size = labelSize(label, look)
    const [left = 0, top = 0] = api.coord([x ?? NaN, y ?? NaN])
    const isVertical = y === undefined
    const places = isVertical ? placesAtTop(left, area, size) : placesAlong(top, area, size)
    return [{ text: label, places, color: look.textColor(color), stays: !isVertical }]
  })
}

type Size = Pick<Box, 'width' | 'height'>

/** Lists the places for the label of a vertical line: above it, or beside its upper end. */
function placesAtTop(x: number, area: Box, size: Size): Box[] {
  return [beside(x, area.y + 2, 'above', size), beside(x, area.y + 8, 'right', size)]
}

/** Lists the places for the label of a horizontal line: its ends first, on either side of the line. */
function placesAlong(y: number, area: Box, size: Size): Box[] {
  const rightEnd = area.x + area.width - size.width / 2
  const leftEnd = area.x + size.width / 2
  const between = ALONG.map((share) => area.x + area.width * share)
  return [rightEnd, leftEnd, ...between].flatMap((x) => [
    beside(x, y + 2, 'above', size),
    beside(x, y - 2, 'below', size),
  ])
}

export function markShapes(plot: Plot) {
  const { api, chart, look } = plot
  return (chart.marks ?? []).flatMap(({ x, y, color = 'accent', size = 8 }) => {
    const [cx = 0, cy = 0] = api.coord([x, y])
    if (!isInside(plot, { x: cx, y: cy })) return []
    return {
      type: 'circle' as const,
      shape: { cx, cy, r: size / 2 },
      style: { fill: look.color(color), stroke: look.color('--surface'), lineWidth: 1 },
    }
  })
}

export function markLabels(plot: Plot): PlotLabel[] {
  const { chart, look } = plot
  return (chart.marks ?? []).flatMap((mark) => {
    const { label, color = 'accent' } = mark
    if (!label) return []
    const places = placesAround(plot, mark, labelSize(label, look, 5))
    return [{ text: label, places, color: look.color('--surface'), background: look.textColor(color) }]
  })
}

/** Lists the places for the label of a mark: close to it first, then ever farther away. */
function placesAround({ api }: Plot, { x, y, below, size = 8 }: ChartMark, labelled: Size): Box[] {
  const [left = 0, top = 0] = api.coord([x, y])
  const sides: Side[] = below ? ['below', 'above'] : ['above', 'below']
  return AWAY.flatMap((away) => {
    const distance = size / 2 + away
    return sides.map((side) => beside(left, side === 'above' ? top - distance : top + distance, side, labelled))
  })
}
