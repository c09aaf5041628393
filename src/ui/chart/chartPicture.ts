import type { ECharts } from 'echarts/core'
import { namedParts, type ChartProps } from './chart'
import { lookOf } from './chartLook'

const LINE = 20
const MARGIN = 12

/** Saves the drawing as a picture, below its title and, where it shows more than one thing, their names. */
export function savePicture(drawn: ECharts, chart: ChartProps, hidden: ReadonlySet<number>, title: string): void {
  const { color, font } = lookOf(drawn.getDom())
  const parts = namedParts(chart)
  const shown = parts.length > 1 ? parts.filter((_, index) => !hidden.has(index)) : []
  const ratio = 2
  const canvas = document.createElement('canvas')
  const pen = canvas.getContext('2d')
  if (!pen) return

  const width = drawn.getWidth() + 2 * MARGIN
  const height = drawn.getHeight() + 2 * MARGIN
  const top = (1 + shown.length) * LINE
  canvas.width = width * ratio
  canvas.height = (height + top) * ratio
  pen.scale(ratio, ratio)
  pen.fillStyle = color('--surface')
  pen.fillRect(0, 0, width, height + top)
  pen.fillStyle = color('--ink')
  pen.font = `600 14px ${font}`
  pen.fillText(title, MARGIN, MARGIN + 12)
  pen.font = `12px ${font}`
  shown.forEach(({ name, colors: [gain, loss] }, index) => {
    const y = MARGIN + 12 + (index + 1) * LINE
    pen.fillStyle = color(gain)
    pen.fillRect(MARGIN, y - 9, 5, 10)
    pen.fillStyle = color(loss)
    pen.fillRect(MARGIN + 5, y - 9, 5, 10)
    pen.fillStyle = color('--ink-2')
    pen.fillText(name, MARGIN + 16, y)
  })
  const picture = drawn.renderToCanvas({ pixelRatio: ratio })
  pen.drawImage(picture, MARGIN, MARGIN + top, drawn.getWidth(), drawn.getHeight())

  const link = document.createElement('a')
  link.download = `${chart.download}.png`
  link.href = canvas.toDataURL()
  link.click()
}
