import type { UserProgressRow } from '@/types/onboarding'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { Column } from '@/ui/columns'

export const PROGRESS_GRADES: readonly (readonly [number, Tone])[] = [
  [100, 'profit'],
  [50, 'warn'],
  [-Infinity, 'loss'],
]
export const progressTone = (percent: number) => gradeOf(percent, PROGRESS_GRADES)

export const progressColumns: Column<UserProgressRow>[] = [
  { name: 'id', label: 'ID' },
  { name: 'user_name', label: 'Name', isTitle: true },
  { name: 'progress_percentage', label: 'Progress' },
  { name: 'is_complete', label: 'Status', align: 'center' },
]
