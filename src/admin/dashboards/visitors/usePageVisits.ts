import type { AdRevenueEstimate, IndiaVisits, PageVisitStats, RecentVisit, WorldVisits } from '@/types/visits'
import { useFigures } from '../widgets/useFigures'
import { fetchVisits } from './api'

export const DAYS = 30
const RECENT = 30

/** What the dashboard shows of the site's visitors: each part by itself, so that one that fails holds up no other. */
export function usePageVisits() {
  const figuresOf = <Answer extends object>(path: string, params: object = { days: DAYS }) =>
    useFigures([], () => fetchVisits<Answer>(path, params), { label: `Failed to load ${path}:` })
  const parts = {
    stats: figuresOf<PageVisitStats>('page-visit-stats'),
    india: figuresOf<IndiaVisits>('page-visit-india-map'),
    world: figuresOf<WorldVisits>('page-visit-country-map'),
    recent: figuresOf<{ visits: RecentVisit[] }>('page-visit-recent', { limit: RECENT }),
    adRevenue: figuresOf<AdRevenueEstimate>('adsense-revenue-estimate'),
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
