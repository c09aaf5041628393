import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { failureBody } from '@/shared/failures'
import type { DocumentAnswer, FileEntry } from '@/types/documents'

const WORKFLOW = '/api/v1/admin/workflow-analysis'
const SKILLS = '/api/v1/admin/skill-knowledge'

async function fetchDocument(path: string): Promise<Required<DocumentAnswer>> {
  const { content, updated_at = '' } = (await http.get<DocumentAnswer>(serviceAddress(path))).data
  if (typeof content !== 'string') throw new Error('The answer holds no document')
  return { content, updated_at }
}

export const fetchWorkflowAnalysis = () => fetchDocument(WORKFLOW)
export const fetchSkill = (file: string) => fetchDocument(`${SKILLS}/${file}`)

export async function fetchSkills(): Promise<FileEntry[]> {
  return (await http.get<{ files?: FileEntry[] }>(serviceAddress(SKILLS))).data.files ?? []
}

export async function saveSkill(file: string, content: string) {
  return (await http.put<{ updated_at?: string; message?: string }>(serviceAddress(`${SKILLS}/${file}`), { content }))
    .data
}

/** What the service says of a failure, else what became of the request. */
export function reasonOf(error: unknown, order: readonly ('error' | 'message')[] = ['message']): string {
  const body = failureBody(error)
  const told = order.map((key) => body?.[key]).find(Boolean)
  return told ?? ((error instanceof Error && error.message) || 'Unknown error')
}
