import type { SchedulePaths } from '@/types/remote/paths/operations'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import { scheduleDefinitions, scheduleStats } from '../world/schedule'

/** The server's scheduled commands. */
export const schedulePaths: ServesPaths<keyof SchedulePaths> = {
  'GET /admin/schedule-manager/stats': ({ world }) => ({ data: scheduleStats(world) }),
  'GET /admin/schedule-manager/definitions': ({ world }) => ({ data: scheduleDefinitions(world) }),
  'POST /admin/schedule-manager/sync': () => ({ output: 'Every definition is up to date.' }),
  'POST /admin/schedule-manager/definitions/:id/run': ({ world, at }) => {
    const definition = scheduleDefinitions(world).find(({ id }) => String(id) === at.id)
    if (!definition || definition.type === 'closure') throw notFound('Definition')
    world.askedRuns.push({ definition: definition.id, at: world.now() })
    return { exit_code: 0 }
  },
}
