import { formatMoney, toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import { GREEN, RED } from '@/ui/chart/chartLook'
import { disc, type Pen } from '../pen'
import type { PathPoint, PricePath } from './pricePath'

const MARGIN = { left: 52, right: 10, top: 14, bottom: 20 }
const DARK = '#0d1117'
const ENTRY = '#58a6ff'

type Place = (point: PathPoint) => readonly [x: number, y: number]

/** The colours that the drawing takes from the theme. */
export interface PathLook {
  text: string
  line: string
}

function line(pen: Pen, fromX: number, fromY: number, toX: number, toY: number): void {
  pen.beginPath()
  pen.moveTo(fromX, fromY)
  pen.lineTo(toX, toY)
  pen.stroke()
}

/** Traces the path as a smooth line, without drawing it yet. */
function trace(pen: Pen, { entry, between, exit }: PricePath, place: Place): void {
  pen.beginPath()
  let [lastX, lastY] = place(entry)
  pen.moveTo(lastX, lastY)
  for (const point of [...between, exit]) {
    const [x, y] = place(point)
    const middle = (lastX + x) / 2
    pen.bezierCurveTo(middle, lastY, middle, y, x, y)
    lastX = x
    lastY = y
  }
}

/** Draws a dot with a ring and a halo around it. The radii go from the outside to the centre. */
function ringed(pen: Pen, [x, y]: readonly [number, number], color: string, radii: [number, number, number]): void {
  const [halo, ring, centre] = radii
  pen.globalAlpha = 0.25
  disc(pen, x, y, halo, color)
  pen.globalAlpha = 1
  disc(pen, x, y, ring, DARK)
  pen.strokeStyle = color
  pen.lineWidth = 1.6
  pen.stroke()
  disc(pen, x, y, centre, color)
}

/** Writes how long the trade was held: "45m", and from an hour on "1h 5m". */
function heldText({ holdingInMinutes }: Trade): string {
  const minutes = Math.round(toNumber(holdingInMinutes))
  return minutes < 60 ? `${minutes}m` : `${Math.floor(minutes / 60)}h ${minutes % 60}m`
}

/** The edges of the drawing within its margins, in pixels. */
interface Area {
  left: number
  right: number
  upper: number
  lower: number
}

function drawGrid(pen: Pen, { left, right, upper, lower }: Area, color: string): void {
  pen.strokeStyle = color
  pen.lineWidth = 1
  for (const y of [upper, (upper + lower) / 2, lower]) line(pen, left, y, right, y)
  for (const part of [0, 1 / 3, 2 / 3]) {
    const x = left + part * (right - left)
    line(pen, x, upper, x, lower)
  }
}

/** Writes three prices beside the grid and three times below it. */
function drawTexts(pen: Pen, { left, right, upper, lower }: Area, trade: Trade, { top, bottom }: PricePath): void {
  const writePrice = (price: number, y: number) => pen.fillText(formatMoney(price), left - 6, y, left - 8)
  pen.font = '10px ui-monospace, monospace'
  pen.textAlign = 'right'
  pen.textBaseline = 'middle'
  writePrice(top, upper)
  writePrice((top + bottom) / 2, (upper + lower) / 2)
  writePrice(bottom, lower)

  const foot = lower + MARGIN.bottom - 4
  pen.textBaseline = 'alphabetic'
  pen.fillText(trade.closedAtTime || 'Close', right, foot)
  pen.textAlign = 'center'
  pen.fillText(heldText(trade), (left + right) / 2, foot)
  pen.textAlign = 'left'
  pen.fillText(trade.openAtTime || 'Open', left, foot)
}

/** Draws a dashed line at a price, with a label that begins `offset` pixels below it. */
function drawExtreme(
  pen: Pen,
  { left, right }: Area,
  y: number,
  { tint, label, offset }: { tint: string; label: string; offset: number },
): void {
  pen.strokeStyle = `${tint}73`
  pen.setLineDash([4, 4])
  line(pen, left, y, right, y)
  pen.setLineDash([])
  pen.font = 'bold 9px system-ui, sans-serif'
  pen.fillStyle = `${tint}24`
  pen.fillRect(left + 4, y + offset, pen.measureText(label).width + 8, 12)
  pen.fillStyle = tint
  pen.fillText(label, left + 8, y + offset + 9)
}

function drawMark(pen: Pen, [x, y]: readonly [number, number], color: string): void {
  disc(pen, x, y, 5, 'rgb(13 17 23 / 0.7)')
  disc(pen, x, y, 3.2, color)
  pen.strokeStyle = DARK
  pen.lineWidth = 0.8
  pen.stroke()
  disc(pen, x, y, 1.1, '#fff')
}

export function drawPricePath(pen: Pen, width: number, height: number, trade: Trade, path: PricePath, look: PathLook) {
  const area = { left: MARGIN.left, right: width - MARGIN.right, upper: MARGIN.top, lower: height - MARGIN.bottom }
  const { left, right, upper, lower } = area
  const { top, bottom, high, low } = path
  const yOf = (price: number) => lower - ((price - bottom) / (top - bottom || 1)) * (lower - upper)
  const place: Place = ({ progress, price }) => [left + progress * (right - left), yOf(price)]
  const color = trade.hasProfit ? GREEN : RED

  drawGrid(pen, area, look.line)
  pen.fillStyle = look.text
  drawTexts(pen, area, trade, path)

  // The area below the path.
  trace(pen, path, place)
  pen.lineTo(right, lower)
  pen.lineTo(left, lower)
  pen.closePath()
  pen.fillStyle = `${color}17`
  pen.fill()

  if (high !== undefined) {
    drawExtreme(pen, area, yOf(high), { tint: GREEN, label: `High ${formatMoney(high)}`, offset: -16 })
  }
  if (low !== undefined) {
    drawExtreme(pen, area, yOf(low), { tint: RED, label: `Low ${formatMoney(low)}`, offset: 8 })
  }

  trace(pen, path, place)
  pen.strokeStyle = color
  pen.lineWidth = 2.4
  pen.lineJoin = 'round'
  pen.lineCap = 'round'
  pen.stroke()

  for (const mark of path.marks) drawMark(pen, place(mark), mark.color)
  ringed(pen, place(path.entry), ENTRY, [6, 4.2, 1.9])
  const exit = place(path.exit)
  ringed(pen, exit, color, [7, 5, 2.4])
  disc(pen, ...exit, 1, '#fff')
}
