import { toNumber } from '@/shared/formats/formatters'
import type { Trade } from '@/types/trade'
import { GREEN, RED } from '@/ui/chart/chartLook'
import { axes, disc, type Pen } from '../pen'

const MARGIN = 50
const FAINT = 'rgb(255 255 255 / 0.25)'
const TEXT = 'rgb(255 255 255 / 0.75)'

/** Draws the straight line from a trade's entry towards its exit. `share` is how far it has come, from 0 to 1. */
export function drawTradeLine(pen: Pen, width: number, height: number, trade: Trade, share: number): void {
  const right = width - MARGIN
  const bottom = height - MARGIN
  const open = toNumber(trade.openLtp)
  const close = toNumber(trade.closeLtp)
  const air = Math.abs(close - open) / 10
  const low = Math.min(open, close) - air
  const high = Math.max(open, close) + air
  const yOf = (price: number) => bottom - ((price - low) / (high - low || 1)) * (height - 2 * MARGIN)

  axes(pen, { left: MARGIN, top: MARGIN, right, bottom }, FAINT, 2)
  pen.fillStyle = TEXT
  pen.font = '12px system-ui, sans-serif'
  pen.textAlign = 'center'
  pen.fillText(trade.openAtTime || 'Open', MARGIN, bottom + 20)
  pen.fillText(trade.closedAtTime || 'Close', right, bottom + 20)
  pen.textAlign = 'right'
  for (const [price, y] of [
    [high, MARGIN + 5],
    [low, bottom + 5],
  ] as const) {
    pen.fillText(`₹${price.toFixed(2)}`, MARGIN - 10, y, MARGIN - 12)
  }

  const x = MARGIN + share * (right - MARGIN)
  const y = yOf(open + (close - open) * share)
  const color = trade.hasProfit ? GREEN : RED
  const gradient = pen.createLinearGradient(MARGIN, bottom, x, y)
  gradient.addColorStop(0, `${color}99`)
  gradient.addColorStop(1, color)
  pen.beginPath()
  pen.moveTo(MARGIN, yOf(open))
  pen.lineTo(x, y)
  pen.strokeStyle = gradient
  pen.lineWidth = 4
  pen.lineCap = 'round'
  pen.stroke()

  disc(pen, MARGIN, yOf(open), 7, GREEN)
  pen.strokeStyle = '#fff'
  pen.lineWidth = 2
  pen.stroke()
  if (!share) return
  pen.shadowColor = color
  pen.shadowBlur = 15
  disc(pen, x, y, 10, color)
  pen.shadowBlur = 0
  disc(pen, x, y, 5, '#fff')
}
