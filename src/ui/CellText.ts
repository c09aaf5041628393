import { h, type VNodeChild } from 'vue'
import { RouterLink } from 'vue-router'
import { cellText, type Column } from './columns'

/** Draws a cell that no slot fills. This is a plain function, since a long table has thousands of cells. */
export function CellText<Row extends object>({ column, row }: { column: Column<Row>; row: Row }): VNodeChild {
  const text = cellText(column, row)
  const to = column.to?.(row)
  const caption = column.caption?.(row)
  return [to ? h(RouterLink, { to }, () => text) : text, caption ? h('div', { class: 'label' }, caption) : null]
}
CellText.props = ['column', 'row']
