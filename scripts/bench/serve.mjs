import { existsSync, readFileSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import { extname, join, resolve } from 'node:path'
import { gzipSync } from 'node:zlib'
import { tsImport } from 'tsx/esm/api'

const { createLocalService } = await tsImport('../../local-service/service.ts', import.meta.url)

const USER = 11
const TYPES = { '.js': 'text/javascript', '.css': 'text/css', '.svg': 'image/svg+xml', '.woff2': 'font/woff2' }

/**
 * Sends the files of a folder as a web server does: compressed, and kept by the browser if their names contain a hash.
 */
function filesOf(folder) {
  const packed = new Map()
  return ({ url }, response) => {
    const path = new URL(url, 'http://localhost').pathname
    const asked = join(resolve(folder), path)
    const file = existsSync(asked) && statSync(asked).isFile() ? asked : join(resolve(folder), 'index.html')
    if (!packed.has(file)) packed.set(file, gzipSync(readFileSync(file)))
    response.setHeader('content-type', TYPES[extname(file)] ?? 'text/html')
    response.setHeader('content-encoding', 'gzip')
    response.setHeader('cache-control', path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-cache')
    response.end(packed.get(file))
  }
}

/** Serves a built client with a service of its own, and signs a person in. */
export async function serve(folder, options) {
  const service = createLocalService(options)
  const sendFile = filesOf(folder)
  const server = createServer((request, response) =>
    service.handle(request, response, () => sendFile(request, response)),
  )
  server.on('upgrade', service.upgrade)
  await new Promise((ready) => server.listen(0, '127.0.0.1', ready))

  const signIn = (page, id = USER) => {
    const person = service.world.person(id)
    const session = { token: service.sessions.start(person).token, user: JSON.stringify(person) }
    return page.addInitScript(({ token, user }) => {
      localStorage.setItem('auth_token', token)
      localStorage.setItem('user_token', user)
    }, session)
  }
  const close = () => {
    service.close()
    server.closeAllConnections()
    server.close()
  }
  return { origin: `http://127.0.0.1:${server.address().port}`, world: service.world, user: USER, signIn, close }
}
