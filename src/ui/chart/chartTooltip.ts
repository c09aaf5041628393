import type { ChartProps } from './chart'

/** What the chart tells of a point under the pointer. */
export interface TooltipEntry {
  name?: string
  seriesIndex?: number
  dataIndex?: number
  seriesName?: string
  value?: unknown
  axisValue?: number | string
  color?: unknown
}

function element(tag: string, text: string, style = ''): HTMLElement {
  const made = document.createElement(tag)
  made.textContent = text
  made.style.cssText = style
  return made
}

/** The tooltip as elements, not markup: names in it come from the service and from users. */
export function tooltipContent(
  entries: TooltipEntry[],
  { formatX, heads, kind, series, horizontal }: ChartProps,
  format: (series: number, value: number) => string,
): HTMLElement {
  const box = document.createElement('div')
  const [first] = entries
  const round = kind === 'pie' || kind === 'donut'
  const pair = first?.value instanceof Array ? (first.value as unknown[]) : undefined
  const at = first?.axisValue ?? (first?.name || pair?.[0])
  const head = heads?.[first?.dataIndex ?? -1]
  if (head !== undefined) box.append(element('div', head, 'font-weight:600'))
  else if (typeof at === 'string' || typeof at === 'number') {
    box.append(element('div', !round && formatX ? formatX(at) : String(at), 'font-weight:600'))
  }
  for (const { seriesIndex = 0, value, color } of entries) {
    const shown: unknown = value instanceof Array ? value[horizontal ? 0 : 1] : value
    if (typeof shown !== 'number') continue
    const row = element('div', '', 'display:flex;gap:12px;justify-content:space-between')
    const name = element('span', `● `, typeof color === 'string' ? `color:${color}` : '')
    const label = element('span', '')
    label.append(name, series[seriesIndex]?.name ?? '')
    row.append(label, element('span', format(seriesIndex, shown), 'font-weight:600;font-variant-numeric:tabular-nums'))
    box.append(row)
  }
  return box
}
