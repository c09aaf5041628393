import { formatOf, isRound, spotOf, type ChartProps } from './chart'
import { cssTextColor } from './chartLook'

/** A point under the pointer, as the chart library describes it. */
export interface TooltipEntry {
  name?: string
  seriesId?: string
  dataIndex?: number
  axisValue?: number | string
  color?: unknown
}

function element(tag: string, text: string, style = ''): HTMLElement {
  const made = document.createElement(tag)
  made.textContent = text
  made.style.cssText = style
  return made
}

function row(label: HTMLElement, value: string, color = ''): HTMLElement {
  const made = element('div', '', 'display:flex;gap:12px;justify-content:space-between')
  made.append(
    label,
    element('span', value, `font-weight:600;font-variant-numeric:tabular-nums;white-space:nowrap;color:${color}`),
  )
  return made
}

/** Builds the tooltip from elements, not from markup, since its names come from the service and from users. */
export function tooltipContent(entries: TooltipEntry[], chart: ChartProps): HTMLElement {
  const box = element('div', '', 'max-width:260px;white-space:normal;overflow-wrap:anywhere')
  const points = entries.flatMap(({ seriesId, dataIndex: index = 0, color }) => {
    const place = Number(seriesId)
    const series = chart.series[place]
    return series ? [{ place, series, index, color, spot: spotOf(series.data[index], index) }] : []
  })
  const [first] = points
  if (!first) return box

  const at = entries[0]?.axisValue ?? (entries[0]?.name || first.spot.x)
  const write = isRound(chart) ? undefined : (chart.formatHead ?? chart.formatX)
  const head = first.spot.name ?? chart.heads?.[first.index] ?? (write ? write(at) : String(at))
  if (head) box.append(element('div', head.replaceAll('\n', ' '), 'font-weight:600'))

  const details = chart.details?.(first.index, first.place)
  for (const { label, value = '', color } of details ?? []) {
    box.append(row(element('span', label), value, color && cssTextColor(color)))
  }
  if (details) return box

  for (const { series, spot, color } of points) {
    if (spot.y === null) continue
    const label = element('span', '')
    label.append(element('span', '● ', typeof color === 'string' ? `color:${color}` : ''), series.name)
    box.append(row(label, formatOf(chart, series)(spot.y)))
  }
  return box
}
