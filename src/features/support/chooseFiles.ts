import { MOST_FILES } from '@/shared/forms/useChatDraft'

const MOST_BYTES = 5 * 1024 * 1024

/** Adds picked files to those chosen before, as far as the service takes them. The warnings tell what was left out. */
export function chooseFiles(chosen: File[], picked: File[], most = MOST_FILES): { files: File[]; warnings: string[] } {
  const fitting = picked.filter(({ size }) => size <= MOST_BYTES)
  const warnings = picked
    .filter((file) => !fitting.includes(file))
    .map(({ name }) => `${name} exceeds 5MB limit and was skipped.`)
  const room = most - chosen.length
  if (room <= 0) return { files: chosen, warnings: [...warnings, 'Maximum 5 files allowed.'] }
  return { files: [...chosen, ...fitting.slice(0, room)], warnings }
}
