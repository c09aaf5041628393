import { Hono, type Context } from 'hono'
import { callOf, type Env } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import { byCookie } from '../http/sessionCookie'
import { toPlatformFile } from '../world/platformFiles'
import { pageOf, selected } from './lists'
import { forStaff } from './staffOnly'

const MOST_BYTES = 100 * 1024 * 1024

function find(context: Context<Env>, id: string) {
  const file = callOf(context).world.platformFiles.find((file) => String(file.id) === id)
  if (!file) throw notFound('File')
  return file
}

/** Files that staff keep on the service. */
export const platformFileRoutes = new Hono<Env>()
  .get('/:id/download', byCookie, forStaff, (context) => {
    const { name, bytes } = find(context, context.req.param('id'))
    // Whatever it is, it is saved and never shown as a page of this origin.
    return context.body(bytes, 200, {
      'content-type': 'application/octet-stream',
      'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
      'x-content-type-options': 'nosniff',
    })
  })
  .use(forStaff)
  .get('/', (context) => {
    const { world, args } = callOf(context)
    const found = selected(world.platformFiles, args, { searched: ({ name, type }) => [name, type] })
    const { data, meta } = pageOf(found, args, 100)
    return context.json({ data: data.map((file) => toPlatformFile(world, file)), meta })
  })
  .post('/', async (context) => {
    const { world, user, args } = callOf(context)
    const { file } = args.fields
    if (!(file instanceof File) || file.size > MOST_BYTES)
      throw new Refusal(422, { message: 'Choose a file of at most 100 MB.' })
    const { name, type } = file
    const bytes = new Uint8Array(await file.arrayBuffer())
    const kept = { id: world.nextId(), name, type, userId: user.id, at: world.now(), bytes }
    world.platformFiles.unshift(kept)
    return context.json({ success: true, data: toPlatformFile(world, kept) })
  })
  .delete('/:id', (context) => {
    const { platformFiles } = callOf(context).world
    platformFiles.splice(platformFiles.indexOf(find(context, context.req.param('id'))), 1)
    return context.json({ success: true })
  })
