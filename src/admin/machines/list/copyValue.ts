import { copyText } from '@/shared/page/copyText'

/** The notice never repeats the copied value, which may be a secret. */
export const copyValue = (value?: string | null) =>
  copyText(value ?? '', 'Copied to clipboard', 'Failed to copy', { timeout: 1500, icon: 'check' })
