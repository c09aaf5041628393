/** The kinds of files that the service takes. */
export const FILE_TYPES = '.jpg,.jpeg,.png,.gif,.webp,.pdf,.doc,.docx,.txt,.csv'

const PICTURES = ['jpg', 'jpeg', 'png', 'gif', 'webp']

export const isPicture = (name: string) => PICTURES.includes(/\.([^.]*)$/.exec(name)?.[1]?.toLowerCase() ?? '')

/** Writes a size as "512B", "1.5KB" or "2.0MB". */
export function formatSize(bytes: number): string {
  if (bytes < 1024) return `${bytes}B`
  if (bytes < 1024 ** 2) return `${(bytes / 1024).toFixed(1)}KB`
  return `${(bytes / 1024 ** 2).toFixed(1)}MB`
}
