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
  /**
   * The secret part of the file's address. A picture in a page can't send a token, so whoever knows the address may
   * read the file.
   */
  key: string
  userId: number
  type: string
  bytes: ArrayBuffer
}

/** A file's type by its name alone, so that no file can pass for a page. */
export const typeOfFile = (name: string): string | undefined => TYPES[name.split('.').at(-1)?.toLowerCase() ?? '']

export const newUpload = (userId: number, type: string, bytes: ArrayBuffer): Upload => ({
  key: randomBytes(16).toString('hex'),
  userId,
  type,
  bytes,
})
