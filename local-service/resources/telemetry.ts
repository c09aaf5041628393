import { isRecord } from '@/shared/answers/rows'
import type { TelemetryPaths } from '@/types/remote/paths/telemetry'
import type { ServesPaths } from '../http/pathRoutes'
import { keepErrorReport, toErrorReport } from '../world/frontendErrors'
import { pageOf, selected } from './lists'

/** The client's reports on its use and its errors. Visitors send them, too. */
export const telemetryPaths: ServesPaths<keyof TelemetryPaths> = {
  'POST /user-activities/batch': {
    open({ world, session, args }) {
      for (const sent of args.list('activities') ?? []) {
        if (!isRecord(sent) || typeof sent.type !== 'string' || typeof sent.path !== 'string') continue
        const at = Date.parse(String(sent.occurred_at))
        if (Number.isNaN(at)) continue
        const data = isRecord(sent.data) ? sent.data : null
        world.sentActivities.push({ person: session?.person ?? null, at, type: sent.type, path: sent.path, data })
      }
      return { success: true }
    },
  },
  'POST /frontend-errors': {
    open({ world, session, args }) {
      const stack = args.text('stack')
      const report = { message: args.text('message') ?? '', url: args.text('url') ?? '', ...(stack && { stack }) }
      if (report.message) keepErrorReport(world, report, session?.person.id)
      return { success: true }
    },
  },
  'GET /admin/frontend-errors': ({ world, args }) => {
    const found = selected(world.frontendErrors, args, {
      searched: ({ message, url, stack }) => [message, url, stack],
    })
    const { data, meta } = pageOf(found, args, 100)
    return {
      data: data.map((report) => toErrorReport(world, report)),
      last_page: meta.last_page,
      total: meta.total,
    }
  },
}
