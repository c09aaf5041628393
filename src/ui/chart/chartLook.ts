import type { ChartColor } from './chart'

/** The colours of profit and loss in all charts, in light and dark. Texts keep the theme's tones, which read better. */
export const GREEN = '#22c55e'
export const RED = '#ef4444'
const DRAWN: Partial<Record<ChartColor, string>> = { profit: GREEN, loss: RED }

const TONES = new Set<string>(['profit', 'loss', 'warn', 'info', 'accent'])

function variableOf(color: ChartColor): string | undefined {
  if (color === 'neutral') return '--ink-3'
  if (TONES.has(color)) return `--${color}`
  return color.startsWith('--') ? color : undefined
}

/** Writes a colour for styles, which follow the theme by themselves. */
export function cssTextColor(color: ChartColor): string {
  const variable = variableOf(color)
  return variable ? `var(${variable})` : color
}

export const cssColor = (color: ChartColor) => DRAWN[color] ?? cssTextColor(color)

/** The page's colours, font and sizes at the moment of drawing. */
export interface ChartLook {
  color: (color: ChartColor) => string
  textColor: (color: ChartColor) => string
  font: string
  width: number
  height: number
}

/** A chart that is drawn for the printer takes the light colours, which the root element has in the dark look too. */
export function lookOf(box: HTMLElement, isForPaper = false): ChartLook {
  const style = getComputedStyle(box)
  const colors = isForPaper ? getComputedStyle(document.documentElement) : style
  const textColor = (color: ChartColor) => {
    const variable = variableOf(color)
    return variable ? colors.getPropertyValue(variable).trim() : color
  }
  return {
    color: (color) => DRAWN[color] ?? textColor(color),
    textColor,
    font: style.fontFamily,
    width: box.clientWidth,
    height: box.clientHeight,
  }
}
