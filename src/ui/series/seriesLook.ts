import { CrosshairMode, LineStyle, type ChartOptions, type DeepPartial } from 'lightweight-charts'
import { compactSteps, formatMoney } from '@/shared/formats/formatters'

const THEMES = {
  dark: {
    text: '#8b949e',
    grid: 'rgba(48, 54, 61, 0.35)',
    crosshair: 'rgba(88, 166, 255, 0.5)',
    label: '#58a6ff',
    border: '#30363d',
  },
  light: {
    text: '#52525b',
    grid: 'rgba(228, 228, 231, 0.6)',
    crosshair: '#a1a1aa',
    label: '#3f3f46',
    border: '#e4e4e7',
  },
}

const STEPS = compactSteps({ L: 2, K: 2 })

export const compactPrice = (value: number) => formatMoney(value, { steps: STEPS })

export function chartLook(dark: boolean): DeepPartial<ChartOptions> {
  const { text, grid, crosshair, label, border } = dark ? THEMES.dark : THEMES.light
  const gridLine = { color: grid, style: LineStyle.Solid }
  const cross = { color: crosshair, width: 1, style: LineStyle.Dashed, labelBackgroundColor: label } as const
  return {
    layout: {
      background: { color: 'transparent' },
      textColor: text,
      fontSize: 11,
      fontFamily: '"JetBrains Mono", "SF Mono", monospace',
    },
    grid: { vertLines: gridLine, horzLines: gridLine },
    crosshair: { mode: CrosshairMode.Normal, vertLine: cross, horzLine: cross },
    // With fixed edges, the first and last labels stay whole: they move inwards, and the others leave room for that.
    timeScale: {
      borderColor: border,
      fixLeftEdge: true,
      fixRightEdge: true,
      allowBoldLabels: false,
      tickMarkMaxCharacterLength: 12,
    },
    rightPriceScale: {
      borderColor: border,
      borderVisible: true,
      scaleMargins: { top: 0.08, bottom: 0.12 },
      entireTextOnly: true,
    },
    leftPriceScale: { visible: false },
    // The wheel, and a finger that moves up or down on the chart, scroll the page.
    handleScroll: { vertTouchDrag: false, mouseWheel: false },
    handleScale: { mouseWheel: false },
  }
}

export const HISTOGRAM = { color: '#3b82f6', base: 0, priceLineVisible: false, lastValueVisible: true }

export const AREA = {
  lineColor: '#3b82f6',
  topColor: 'rgba(59, 130, 246, 0.18)',
  bottomColor: 'rgba(59, 130, 246, 0.01)',
  lineWidth: 2,
  priceLineVisible: true,
  priceLineStyle: LineStyle.Dashed,
  priceLineWidth: 1,
  lastValueVisible: true,
  crosshairMarkerVisible: true,
  crosshairMarkerRadius: 4,
  crosshairMarkerBorderWidth: 2,
} as const
