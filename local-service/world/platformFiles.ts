import type { PlatformFile } from '@/types/platformFile'
import { isoText } from './calendar'
import { accountId } from './people'
import { sizeText } from './sizeText'
import type { World } from './world'

/** A file that staff have uploaded. */
export interface KeptFile {
  id: number
  name: string
  type: string
  userId: number | null
  at: number
  bytes: Uint8Array<ArrayBuffer>
}

const HOUR = 3_600_000
const ADMIN = accountId('Administrator')

const PIXEL = 'R0lGODlhAQABAIAAAP///wAAACH5BAAAAAAALAAAAAABAAEAAAICRAEAOw=='

export const usualFiles = (now: number): KeptFile[] =>
  [
    {
      name: 'holidays-2026.csv',
      type: 'text/csv',
      userId: ADMIN,
      hoursAgo: 20,
      content: 'date,name\n2026-01-26,Republic Day\n2026-04-14,Ambedkar Jayanti\n2026-05-01,Maharashtra Day\n',
    },
    {
      name: 'margin-rules.json',
      type: 'application/json',
      userId: ADMIN,
      hoursAgo: 75,
      content: '{\n  "nifty_50": { "lot": 75 },\n  "bank_nifty": { "lot": 35 }\n}\n',
    },
    { name: 'blank.gif', type: 'image/gif', userId: null, hoursAgo: 400, content: Buffer.from(PIXEL, 'base64') },
  ].map(({ hoursAgo, content, ...file }, place) => ({
    ...file,
    id: place + 1,
    at: now - hoursAgo * HOUR,
    bytes: new Uint8Array(Buffer.from(content)),
  }))

export const toPlatformFile = (world: World, { id, name, type, userId, at, bytes }: KeptFile): PlatformFile => ({
  id,
  original_filename: name,
  mime_type: type,
  file_size: bytes.length,
  size_for_humans: sizeText(bytes.length),
  uploader: userId === null ? null : { name: world.person(userId)?.name },
  created_at: isoText(at),
})
