import type { SupportMessage } from '@/types/support'
import type { Call } from '../http/context'
import { check } from '../http/refusal'
import { newUpload, typeOfFile } from '../world/uploads'

const MOST_FILES = 5
const MOST_BYTES = 5 * 1024 * 1024

/** Reads a message and its files from a form. */
export async function readMessage(call: Call, request: Request) {
  const form = await request.formData()
  const files = filesIn(form)
  const message = form.get('message')
  const text = typeof message === 'string' ? message.trim() : ''
  check({
    message: !text && !files.length && !form.has('action_buttons') && 'Write a message or attach a file.',
  })
  return { message: text || null, attachment_data: await keepFiles(call, form) } satisfies Partial<SupportMessage>
}

const filesIn = (form: FormData) => form.getAll('attachments[]').filter((part) => part instanceof File)

/** Keeps the files of a form. The answer names the addresses at which they are served. */
export async function keepFiles({ world, user, origin }: Call, form: FormData) {
  const files = filesIn(form)
  check({
    attachments:
      (files.length > MOST_FILES && 'Attach at most 5 files.') ||
      (files.some(({ size }) => size > MOST_BYTES) && 'A file may have at most 5 MB.') ||
      (files.some(({ name }) => !typeOfFile(name)) && 'Files of this type are not taken.'),
  })
  return Promise.all(
    files.map(async (file) => {
      const upload = newUpload(user.id, typeOfFile(file.name) ?? '', await file.arrayBuffer())
      world.uploads.push(upload)
      return { original_name: file.name, url: `${origin}/api/v1/support/files/${upload.key}` }
    }),
  )
}
