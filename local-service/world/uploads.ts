import { randomBytes } from 'node:crypto'

const TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  txt: 'text/plain; charset=utf-8',
  csv: 'text/csv; charset=utf-8',
}

export interface Upload {
  /** Nobody can guess it: who knows it may read the file, as a picture in a page has no other way to ask. */
  key: string
  userId: number
  type: string
  bytes: ArrayBuffer
}

/** Told by the name alone, so that a file never passes for a page. */
export const typeOfFile = (name: string): string | undefined => TYPES[name.split('.').at(-1)?.toLowerCase() ?? '']

export const newUpload = (userId: number, type: string, bytes: ArrayBuffer): Upload => ({
  key: randomBytes(16).toString('hex'),
  userId,
  type,
  bytes,
})
