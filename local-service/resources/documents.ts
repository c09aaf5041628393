import type { DocumentAnswer, FileEntry } from '@/types/documents'
import type { DocumentPaths } from '@/types/remote/paths/documents'
import type { ServesPaths } from '../http/pathRoutes'
import { check, notFound } from '../http/refusal'
import { serverTimeText } from '../world/calendar'
import type { StaffDocument } from '../world/documents'

const answerOf = ({ content, updatedAt }: StaffDocument): DocumentAnswer => ({
  content,
  updated_at: serverTimeText(updatedAt),
})

/** Documents for the staff, in Markdown. */
export const documentPaths: ServesPaths<keyof DocumentPaths> = {
  'GET /admin/workflow-analysis': ({ world }) => answerOf(world.documents.workflow),
  'GET /admin/skill-knowledge': ({ world }) => {
    const { skills } = world.documents
    const files = [...skills].map(([file, { title, content, updatedAt }]): FileEntry => ({
      file,
      title,
      filename: `${file}-skill-knowledge.md`,
      size: Buffer.byteLength(content),
      updated_at: serverTimeText(updatedAt),
    }))
    return { files }
  },
  'GET /admin/skill-knowledge/:file': (call) => {
    const document = call.world.documents.skills.get(call.at.file)
    if (!document) throw notFound('Document')
    return answerOf(document)
  },
  'PUT /admin/skill-knowledge/:file': ({ world, args, at }) => {
    const document = world.documents.skills.get(at.file)
    if (!document) throw notFound('Document')
    const { content } = args.fields
    check({ content: typeof content !== 'string' && 'The content is missing.' })
    document.content = String(content)
    document.updatedAt = world.time()
    return { updated_at: serverTimeText(document.updatedAt), message: 'Document saved' }
  },
}
