import { Hono } from 'hono'
import type { PlatformFilePaths } from '@/types/remote/paths/files'
import { callOf, type Call, type Env } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound, Refusal } from '../http/refusal'
import { byCookie } from '../http/sessionCookie'
import { toPlatformFile, type KeptFile } from '../world/platformFiles'
import { pageOf, selected } from './lists'
import { forStaff } from './staffOnly'

const MOST_BYTES = 100 * 1024 * 1024

function find({ world }: Call, id: string): KeptFile {
  const file = world.platformFiles.find((file) => String(file.id) === id)
  if (!file) throw notFound('File')
  return file
}

/** The browser opens this address by itself, without a token: a cookie names the session. */
export const platformFileDownload = new Hono<Env>().get('/:id/download', byCookie, forStaff, (context) => {
  const { name, bytes } = find(callOf(context), context.req.param('id'))
  // Any kind of file is saved, and never shown as a page of this origin.
  return context.body(bytes, 200, {
    'content-type': 'application/octet-stream',
    'content-disposition': `attachment; filename*=UTF-8''${encodeURIComponent(name)}`,
    'x-content-type-options': 'nosniff',
  })
})

/** Files that staff keep on the service. */
export const platformFilePaths: ServesPaths<keyof PlatformFilePaths> = {
  'GET /admin/platform-files': ({ world, args }) => {
    const found = selected(world.platformFiles, args, { searched: ({ name, type }) => [name, type] })
    const { data, meta } = pageOf(found, args, 100)
    return { data: data.map((file) => toPlatformFile(world, file)), meta }
  },
  'POST /admin/platform-files': async ({ world, user, args }) => {
    const { file } = args.fields
    if (!(file instanceof File) || file.size > MOST_BYTES)
      throw new Refusal(422, { message: 'Choose a file of at most 100 MB.' })
    const { name, type } = file
    const bytes = new Uint8Array(await file.arrayBuffer())
    const kept = { id: world.nextId(), name, type, userId: user.id, at: world.now(), bytes }
    world.platformFiles.unshift(kept)
    return { success: true, data: toPlatformFile(world, kept) }
  },
  'DELETE /admin/platform-files/:id': (call) => {
    const { platformFiles } = call.world
    platformFiles.splice(platformFiles.indexOf(find(call, call.at.id)), 1)
    return { success: true }
  },
}
