import { shortCount } from '@/shared/formats/formatters'
import type { Column } from '@/ui/columns'

export const userColumn: Column<{ userName?: string; userEmail?: string }> = {
  name: 'userName',
  label: 'User',
  caption: ({ userEmail }) => userEmail,
}

export const countColumn = (name: string, label: string) => ({ name, label, num: true, format: shortCount })
