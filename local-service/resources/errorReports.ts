import type { ErrorReportPaths } from '@/types/remote/paths/errorReports'
import type { ServesPaths } from '../http/pathRoutes'
import { keepErrorReport, toErrorReport } from '../world/frontendErrors'
import { pageOf, selected } from './lists'

export const errorReportPaths: ServesPaths<keyof ErrorReportPaths> = {
  /** Taken from everybody, signed in or not. */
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
