import { formatMoney, toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import { GREEN, RED } from '@/ui/chart/chartLook'
import { disc, type Pen } from '../pen'
import type { PathPoint, PricePath } from './pricePath'

const MARGIN = { left: 52, right: 10, top: 14, bottom: 20 }
const DARK = '#0d1117'
const ENTRY = '#58a6ff'
const HIGH = { tint: GREEN, text: 'High' }
const LOW = { tint: RED, text: 'Low' }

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

export function drawPricePath(pen: Pen, width: number, height: number, trade: Trade, path: PricePath, look: PathLook) {
  const { top, bottom, marks } = path
  const left = MARGIN.left
  const right = width - MARGIN.right
  const upper = MARGIN.top
  const lower = height - MARGIN.bottom
  const yOf = (price: number) => lower - ((price - bottom) / (top - bottom || 1)) * (lower - upper)
  const place: Place = ({ progress, price }) => [left + progress * (right - left), yOf(price)]
  const color = trade.hasProfit ? GREEN : RED

  pen.strokeStyle = look.line
  pen.lineWidth = 1
  const middle = (upper + lower) / 2
  for (const y of [upper, middle, lower]) line(pen, left, y, right, y)
  for (const part of [0, 1 / 3, 2 / 3])
    line(pen, left + part * (right - left), upper, left + part * (right - left), lower)

  pen.fillStyle = look.text
  pen.font = '10px ui-monospace, monospace'
  pen.textAlign = 'right'
  pen.textBaseline = 'middle'
  for (const [price, y] of [
    [top, upper],
    [(top + bottom) / 2, middle],
    [bottom, lower],
  ] as const) {
    pen.fillText(formatMoney(price), left - 6, y, left - 8)
  }
  pen.textBaseline = 'alphabetic'
  pen.fillText(trade.closedAtTime || 'Close', right, height - 4)
  pen.textAlign = 'center'
  pen.fillText(heldText(trade), (left + right) / 2, height - 4)
  pen.textAlign = 'left'
  pen.fillText(trade.openAtTime || 'Open', left, height - 4)

  trace(pen, path, place)
  pen.lineTo(right, lower)
  pen.lineTo(left, lower)
  pen.closePath()
  pen.fillStyle = `${color}17`
  pen.fill()

  for (const [price, { tint, text }, offset] of [
    [path.high, HIGH, -16],
    [path.low, LOW, 8],
  ] as const) {
    if (price === undefined) continue
    const y = yOf(price)
    pen.strokeStyle = `${tint}73`
    pen.setLineDash([4, 4])
    line(pen, left, y, right, y)
    pen.setLineDash([])
    const label = `${text} ${formatMoney(price)}`
    pen.font = 'bold 9px system-ui, sans-serif'
    pen.fillStyle = `${tint}24`
    pen.fillRect(left + 4, y + offset, pen.measureText(label).width + 8, 12)
    pen.fillStyle = tint
    pen.fillText(label, left + 8, y + offset + 9)
  }

  trace(pen, path, place)
  pen.strokeStyle = color
  pen.lineWidth = 2.4
  pen.lineJoin = 'round'
  pen.lineCap = 'round'
  pen.stroke()

  for (const mark of marks) {
    const [x, y] = place(mark)
    disc(pen, x, y, 5, 'rgb(13 17 23 / 0.7)')
    disc(pen, x, y, 3.2, mark.color)
    pen.strokeStyle = DARK
    pen.lineWidth = 0.8
    pen.stroke()
    disc(pen, x, y, 1.1, '#fff')
  }
  ringed(pen, place(path.entry), ENTRY, [6, 4.2, 1.9])
  const exit = place(path.exit)
  ringed(pen, exit, color, [7, 5, 2.4])
  disc(pen, ...exit, 1, '#fff')
}
