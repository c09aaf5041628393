import type { SupportMessage } from '@/types/support'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import { newUpload, typeOfFile } from '../world/uploads'

const MOST_FILES = 5
const MOST_BYTES = 5 * 1024 * 1024

/** The message of a form. Its files are kept, and served where the message says. */
export async function readMessage({ world, user, origin }: Call, request: Request) {
  const form = await request.formData()
  const files = form.getAll('attachments[]').filter((part) => part instanceof File)
  const message = form.get('message')
  const text = typeof message === 'string' ? message.trim() : ''
  check({
    message: !text && !files.length && !form.has('action_buttons') && 'Write a message or attach a file.',
    attachments:
      (files.length > MOST_FILES && 'Attach at most 5 files.') ||
      (files.some(({ size }) => size > MOST_BYTES) && 'A file may have at most 5 MB.') ||
      (files.some(({ name }) => !typeOfFile(name)) && 'Files of this type are not taken.'),
  })
  const attachment_data = await Promise.all(
    files.map(async (file) => {
      const upload = newUpload(user.id, typeOfFile(file.name) ?? '', await file.arrayBuffer())
      world.uploads.push(upload)
      return { original_name: file.name, url: `${origin}/api/v1/support/files/${upload.key}` }
    }),
  )
  return { message: text || null, attachment_data } satisfies Partial<SupportMessage>
}
