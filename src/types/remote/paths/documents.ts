import type { DocumentAnswer, FileEntry } from '../../documents'

/** Requests about the documents that the service stores for staff. */
export interface DocumentPaths {
  'GET /admin/workflow-analysis': () => DocumentAnswer
  'GET /admin/skill-knowledge': () => { files?: FileEntry[] }
  'GET /admin/skill-knowledge/:file': () => DocumentAnswer
  'PUT /admin/skill-knowledge/:file': (change: { content: string }) => { updated_at?: string; message?: string }
}
