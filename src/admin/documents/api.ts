import { pathCall } from '@/app/pathCall'
import { failureBody, messageOf } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import type { DocumentAnswer, FileEntry } from '@/types/documents'

function documentIn({ content, updated_at = '' }: DocumentAnswer): Required<DocumentAnswer> {
  if (typeof content !== 'string') throw new Error('The answer holds no document')
  return { content, updated_at }
}

export const fetchWorkflowAnalysis = async () => documentIn(await pathCall('GET /admin/workflow-analysis'))
/** A file's key may be a path, whose slashes stay in the address. */
const placeOf = (file: string) => ({ file: file.split('/') })
export const fetchSkill = async (file: string) =>
  documentIn(await pathCall('GET /admin/skill-knowledge/:file', { at: placeOf(file) }))

/**
 * Loads the list of documents. A document without a title is called by its file name, or by its key. One without a key
 * can't be opened and is left out.
 */
export async function fetchSkills(): Promise<FileEntry[]> {
  const { files } = await pathCall('GET /admin/skill-knowledge')
  return recordsOf(files)
    .filter(({ file }) => file)
    .map((entry) => (entry.title ? entry : { ...entry, title: entry.filename || entry.file, filename: null }))
}

export const saveSkill = (file: string, content: string) =>
  pathCall('PUT /admin/skill-knowledge/:file', { at: placeOf(file), body: { content } })

/** The service's own words for a failure, or else what became of the request. */
export function reasonOf(error: unknown, order: readonly ('error' | 'message')[] = ['message']): string {
  const body = failureBody(error)
  const reason = order.map((key) => body?.[key]).find(Boolean)
  return reason ?? messageOf(error, 'Unknown error')
}
