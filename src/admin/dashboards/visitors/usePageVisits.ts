import { pathCall } from '@/app/pathCall'
import type { Data } from '@/types/remote/answers'
import { useFigures } from '../widgets/useFigures'
import { visitsIn } from './api'

export const DAYS = 30
const RECENT = 30

/** The figures of the site's visitors. Each part loads by itself, so that one that fails holds up no other. */
export function usePageVisits() {
  const figuresOf = <Visits extends object>(name: string, ask: () => Promise<Data<Visits>>) =>
    useFigures([], async () => visitsIn(await ask()), { label: `Failed to load ${name}:` })
  const query = { days: DAYS }
  const parts = {
    stats: figuresOf('page visits', () => pathCall('GET /admin/page-visit-stats', { query })),
    india: figuresOf('visitors from India', () => pathCall('GET /admin/page-visit-india-map', { query })),
    world: figuresOf('visitors by country', () => pathCall('GET /admin/page-visit-country-map', { query })),
    recent: figuresOf('recent visits', () => pathCall('GET /admin/page-visit-recent', { query: { limit: RECENT } })),
    adRevenue: figuresOf('ad revenue', () => pathCall('GET /admin/adsense-revenue-estimate', { query })),
  }
  return {
    ...parts,
    get loading() {
      return Object.values(parts).some(({ loading }) => loading)
    },
    load: () => Promise.all(Object.values(parts).map(({ load }) => load())),
  }
}

export type PageVisits = ReturnType<typeof usePageVisits>
