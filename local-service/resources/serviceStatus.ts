import type { ServiceStatusReport } from '@/types/serviceStatus'
import type { ServiceStatusPaths } from '@/types/remote/paths/status'
import type { ServesPaths } from '../http/pathRoutes'
import { serverTimeText } from '../world/calendar'
import { serviceAnalytics } from '../world/operations/serviceAnalytics'
import { servicesOf } from '../world/operations/services'
import { workloadOf } from '../world/operations/workload'
import type { World } from '../world/world'

const reportOf = (world: World): ServiceStatusReport => ({
  services: servicesOf(world),
  checkedAt: serverTimeText(world.now()),
})

export const serviceStatusPaths: ServesPaths<keyof ServiceStatusPaths> = {
  'GET /service-status': ({ world }) => reportOf(world),
  'GET /admin/service-status': ({ world }) => ({ ...reportOf(world), queueWorkload: workloadOf(world) }),
  'GET /admin/service-log-analytics': ({ world, args }) => serviceAnalytics(world, args.number('days') ?? 30),
}
