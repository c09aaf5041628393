import type { ChartColor } from './chart'

const TONES = new Set<string>(['profit', 'loss', 'warn', 'info', 'accent'])

function variableOf(color: ChartColor): string | undefined {
  if (color === 'neutral') return '--ink-3'
  return TONES.has(color) ? `--${color}` : color.startsWith('--') ? color : undefined
}

/** For styles, which follow the theme by themselves. */
export function cssColor(color: ChartColor): string {
  const variable = variableOf(color)
  return variable ? `var(${variable})` : color
}

/** What a drawing needs to know of the page, as it is now. */
export interface ChartLook {
  color: (color: ChartColor) => string
  font: string
  width: number
  height: number
}

export function lookOf(box: HTMLElement): ChartLook {
  const style = getComputedStyle(box)
  return {
    color(color) {
      const variable = variableOf(color)
      return variable ? style.getPropertyValue(variable).trim() : color
    },
    font: style.fontFamily,
    width: box.clientWidth,
    height: box.clientHeight,
  }
}
