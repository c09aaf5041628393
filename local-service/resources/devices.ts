import type { SessionToken } from '@/types/profile'
import type { DevicePaths } from '@/types/remote/paths/account'
import type { ServesPaths } from '../http/pathRoutes'
import type { Device } from '../http/devices'
import { notFound } from '../http/refusal'
import type { Session, Sessions } from '../http/sessions'
import { demoAccounts } from '../world/people'
import type { World } from '../world/world'

const isoTime = (time: number) => new Date(time).toISOString()

const toDevice = ({ id, startedAt, usedAt, device }: Session, current: Session): SessionToken => ({
  id,
  device_type: device?.type ?? 'web',
  device_name: device?.name ?? null,
  name: 'auth_token',
  is_current_device: id === current.id,
  ip_address: device?.address ?? null,
  last_used_at: usedAt === null ? null : isoTime(usedAt),
  created_at: isoTime(startedAt),
})

export const devicePaths: ServesPaths<keyof DevicePaths> = {
  'GET /devices': ({ sessions, session, user }) => {
    const others = sessions.of(user.id).filter((one) => one !== session)
    return { devices: [session, ...others].map((one) => toDevice(one, session)) }
  },
  'POST /devices/revoke-all-other': ({ sessions, session, user }) => {
    sessions.revokeAll(user.id, session)
    return { success: true }
  },
  'DELETE /devices/:id': ({ sessions, user, at }) => {
    const device = sessions.of(user.id).find(({ id }) => id === Number(at.id))
    if (!device) throw notFound('Device')
    sessions.revoke(device.token)
    return { success: true }
  },
}

const HOUR = 3_600_000

/** Other devices of the demo trader, and how many hours ago each was last used. */
const ELSEWHERE: [Device, number][] = [
  [{ type: 'mobile', name: 'Orvix Bot app on Android', address: '203.0.113.24' }, 2],
  [{ type: 'telegram', name: 'Telegram', address: null }, 26],
  [{ type: 'web', name: 'Firefox on Windows', address: '198.51.100.7' }, 24 * 12],
]

export function signInElsewhere(world: World, sessions: Sessions): void {
  const trader = world.person(demoAccounts[0]?.id)
  if (!trader) return
  for (const [device, hours] of ELSEWHERE) {
    const usedAt = world.now() - hours * HOUR
    Object.assign(sessions.start(trader), { device, usedAt, startedAt: usedAt - 24 * HOUR })
  }
}
