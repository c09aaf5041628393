import type { AppStatus, FeatureFlags, VersionInfo } from '@/types/system'
import { isoText } from '../world/calendar'
import { placeOf, valueAt } from '../world/environment'
import type { World } from '../world/world'

/** Answered to visitors as well as to signed-in users. */
export function getAppStatus(world: World): { data: AppStatus } {
  const isFakeMarket = world.clock.isSimulated()
  return {
    data: { isFakeMarket, fakeTime: isFakeMarket ? isoText(world.time()) : null, serverTime: isoText(world.now()) },
  }
}

export const getFeatureFlags = ({ featureFlags }: World): { data: { flags: Partial<FeatureFlags> } } => ({
  data: { flags: Object.fromEntries(featureFlags.map(({ key, value }) => [key, value])) },
})

export const getVersionInfo = ({ environment }: World): { data: VersionInfo } => ({
  data: { version: valueAt(environment, placeOf(environment, 'APP_VERSION')), dateFormatted: 'Mar 9, 2026' },
})
