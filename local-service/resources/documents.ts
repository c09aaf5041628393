import { Hono } from 'hono'
import type { DocumentAnswer, FileEntry } from '@/types/documents'
import { callOf, type Env } from '../http/context'
import { check, notFound } from '../http/refusal'
import { serverTimeText } from '../world/calendar'
import type { StaffDocument } from '../world/documents'
import { forStaff } from './staffOnly'

const answerOf = ({ content, updatedAt }: StaffDocument): DocumentAnswer => ({
  content,
  updated_at: serverTimeText(updatedAt),
})

/** The texts that staff read, below `/admin`. */
export const documentRoutes = new Hono<Env>()
  .use('/workflow-analysis', forStaff)
  .use('/skill-knowledge/*', forStaff)
  .get('/workflow-analysis', (context) => context.json(answerOf(callOf(context).world.documents.workflow)))
  .get('/skill-knowledge', (context) => {
    const { skills } = callOf(context).world.documents
    const files = [...skills].map(([file, { title, content, updatedAt }]): FileEntry => ({
      file,
      title,
      filename: `${file}-skill-knowledge.md`,
      size: Buffer.byteLength(content),
      updated_at: serverTimeText(updatedAt),
    }))
    return context.json({ files })
  })
  .get('/skill-knowledge/:file', (context) => {
    const document = callOf(context).world.documents.skills.get(context.req.param('file'))
    if (!document) throw notFound('Document')
    return context.json(answerOf(document))
  })
  .put('/skill-knowledge/:file', (context) => {
    const { world, args } = callOf(context)
    const document = world.documents.skills.get(context.req.param('file'))
    if (!document) throw notFound('Document')
    const { content } = args.fields
    check({ content: typeof content !== 'string' && 'The content is missing.' })
    Object.assign(document, { content, updatedAt: world.time() })
    return context.json({ updated_at: serverTimeText(document.updatedAt), message: 'Document saved' })
  })
