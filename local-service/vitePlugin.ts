import type { Plugin, PreviewServer, ViteDevServer } from 'vite'
import { createLocalService, type LocalService, type ServiceOptions } from './service'
import { demoAccounts } from './world/people'

/** Serves the local service on the page's own origin: a new one, or the one that a test has made. */
export function localService(given: ServiceOptions | LocalService = {}): Plugin {
  const mount = ({ middlewares, httpServer }: ViteDevServer | PreviewServer) => {
    const service = 'handle' in given ? given : createLocalService(given)
    middlewares.use(service.handle)
    httpServer?.on('upgrade', service.upgrade)
    httpServer?.on('close', service.close)
    if ('handle' in given) return
    httpServer?.once('listening', () => console.info(`\nDemo accounts\n${accountTable()}\n`))
  }
  return { name: 'local-service', configureServer: mount, configurePreviewServer: mount }
}

const accountTable = () =>
  demoAccounts.map(({ label, email, password }) => `  ${label.padEnd(20)}${email.padEnd(34)}${password}`).join('\n')
