import { toNumber } from '@/shared/formats/formatters'
import type { CountryVisitStat, StateVisitStat } from '@/types/visits'

/** The colours of regions. Each holds up to a share of the busiest region's visitors, that share included. */
type ColourSteps = readonly (readonly [upTo: number, colour: string])[]

/** How the maps of visitors differ. */
export interface MapRules<Stat> {
  file: string
  /** In pixels. */
  height: number
  /** Tells the region that a record belongs to; undefined if it belongs to none. */
  keyOf: (stat: Stat) => string | undefined
  /** The properties of a shape in the file that hold its region's key and its title. */
  keyProperty: string
  titleProperty: string
  centre: [latitude: number, longitude: number]
  zoom: number
  /** The zoom levels at which tiles are fetched. */
  tileZoom: [least: number, most: number]
  /** The space between the regions and the map's edge, in pixels. */
  margin: number
  border: { weight: number; opacity: number; color: string }
  colours: ColourSteps
}

const NO_VISITORS = '#151a20'

const FORMER_NAMES: Partial<Record<string, string>> = {
  Orissa: 'Odisha',
  Telengana: 'Telangana',
  Uttaranchal: 'Uttarakhand',
  'Andaman and Nicobar Islands': 'Andaman and Nicobar',
  'Daman and Diu': 'Dadra and Nagar Haveli and Daman and Diu',
  'Dadra and Nagar Haveli': 'Dadra and Nagar Haveli and Daman and Diu',
  'National Capital Territory of Delhi': 'Delhi',
  'NCT of Delhi': 'Delhi',
  'Jammu & Kashmir': 'Jammu and Kashmir',
  Pondicherry: 'Puducherry',
}

const BUSY_COLOURS: ColourSteps = [
  [0.35, '#22aa33'],
  [0.5, '#22cc44'],
  [0.7, '#44dd55'],
  [Infinity, '#66ee77'],
]

export const INDIA: MapRules<StateVisitStat> = {
  file: 'india_states.geojson',
  height: 340,
  keyOf: ({ state = '' }) => FORMER_NAMES[state] ?? state,
  keyProperty: 'name',
  titleProperty: 'name',
  centre: [20.5937, 78.9629],
  zoom: 4.5,
  tileZoom: [3, 6],
  margin: 10,
  border: { weight: 0.5, opacity: 0.6, color: 'rgb(255 255 255 / 15%)' },
  colours: [[0, NO_VISITORS], [0.05, '#1a2a1a'], [0.1, '#1e3a1e'], [0.2, '#225522'], ...BUSY_COLOURS],
}

export const WORLD: MapRules<CountryVisitStat> = {
  file: 'world_countries.geojson',
  height: 300,
  keyOf: ({ country_code }) => country_code,
  keyProperty: 'ISO_A2',
  titleProperty: 'NAME',
  centre: [20, 0],
  zoom: 2,
  tileZoom: [1, 6],
  margin: 20,
  border: { weight: 0.4, opacity: 0.5, color: 'rgb(255 255 255 / 10%)' },
  colours: [
    [0, NO_VISITORS],
    [0.02, '#1a2518'],
    [0.05, '#1e3018'],
    [0.1, '#224020'],
    [0.2, '#226622'],
    ...BUSY_COLOURS,
  ],
}

interface Visits {
  unique_ips?: unknown
  total_visits?: unknown
}

/** Finds the record of each region. Of several records for one region, the last counts. */
export function byRegion<Stat extends Visits>(stats: readonly Stat[], keyOf: MapRules<Stat>['keyOf']) {
  return new Map(
    stats.flatMap((stat) => {
      const key = keyOf(stat)
      return key ? [[key, stat] as const] : []
    }),
  )
}

/**
 * The visitors of the busiest region, even if the map doesn't show it. At least 1, since the others are divided by it.
 */
export const mostVisitors = (regions: ReadonlyMap<string, Visits>) =>
  Math.max(1, ...[...regions.values()].map(({ unique_ips }) => toNumber(unique_ips)))

export const colourOf = (share: number, colours: ColourSteps) =>
  colours.find(([upTo]) => share <= upTo)?.[1] ?? NO_VISITORS

/** The rows of the legend: each colour with its range of visitors. */
export function legendOf(most: number, colours: ColourSteps) {
  const bounds = colours.map(([upTo]) => Math.min(1, upTo))
  return bounds.slice(1).map((upTo, place) => ({
    colour: colourOf(upTo, colours),
    label: `${Math.round(most * (bounds[place] ?? 0))}–${Math.round(most * upTo)}`,
  }))
}

/** The lines of a region's tooltip. */
export const tooltipOf = (title: string, { unique_ips, total_visits }: Visits = {}) => [
  title,
  `${toNumber(unique_ips)} unique IPs · ${toNumber(total_visits)} visits`,
]
