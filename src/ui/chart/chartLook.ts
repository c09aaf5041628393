import type { ChartColor } from './chart'

/** Profit and loss as all charts draw them, in light and dark. Their texts keep the theme's tones, which read better. */
export const GREEN = '#22c55e'
export const RED = '#ef4444'
const DRAWN: Partial<Record<ChartColor, string>> = { profit: GREEN, loss: RED }

const TONES = new Set<string>(['profit', 'loss', 'warn', 'info', 'accent'])

function variableOf(color: ChartColor): string | undefined {
  if (color === 'neutral') return '--ink-3'
  return TONES.has(color) ? `--${color}` : color.startsWith('--') ? color : undefined
}

/** For styles, which follow the theme by themselves. */
export function cssTextColor(color: ChartColor): string {
  const variable = variableOf(color)
  return variable ? `var(${variable})` : color
}

export const cssColor = (color: ChartColor) => DRAWN[color] ?? cssTextColor(color)

/** What a drawing needs to know of the page, as it is now. */
export interface ChartLook {
  color: (color: ChartColor) => string
  textColor: (color: ChartColor) => string
  font: string
  width: number
  height: number
}

export function lookOf(box: HTMLElement): ChartLook {
  const style = getComputedStyle(box)
  const textColor = (color: ChartColor) => {
    const variable = variableOf(color)
    return variable ? style.getPropertyValue(variable).trim() : color
  }
  return {
    color: (color) => DRAWN[color] ?? textColor(color),
    textColor,
    font: style.fontFamily,
    width: box.clientWidth,
    height: box.clientHeight,
  }
}
