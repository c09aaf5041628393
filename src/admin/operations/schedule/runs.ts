import type { Tone } from '@/shared/formats/tones'

const TONES: Partial<Record<string, Tone>> = { completed: 'profit', failed: 'loss', pending: 'warn', running: 'accent' }
export const runTone = (status: string): Tone => TONES[status] ?? 'neutral'
