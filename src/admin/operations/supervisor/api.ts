import { pathCall } from '@/app/pathCall'

export const fetchSupervisorStatus = () => pathCall('GET /admin/supervisor/programs')

export const startProgram = (name: string) => pathCall('POST /admin/supervisor/programs/:name/start', { at: { name } })

/** Stops a program; with a reason, by force. */
export const stopProgram = (name: string, reason?: string) =>
  pathCall('POST /admin/supervisor/programs/:name/stop', {
    at: { name },
    body: reason === undefined ? undefined : { force: true, reason },
  })
