import { geoJSON, map as createMap, Path, tileLayer, type GeoJSON as Regions } from 'leaflet'
import 'leaflet/dist/leaflet.css'

export interface MapLook {
  centre: [latitude: number, longitude: number]
  zoom: number
  tiles: string
  tileZoom: [least: number, most: number]
  margin: number
  border: { weight: number; opacity: number; color: string }
  /** Asked anew whenever a region is drawn. */
  colour: (region: GeoJSON.Feature) => string
  /** The lines of a region's tooltip. The first one is its title. */
  tooltip: (region: GeoJSON.Feature) => string[]
}

const POINTED_AT = { weight: 1.5, color: 'rgb(255 255 255 / 60%)', opacity: 1, fillOpacity: 0.95 }

/** Builds a tooltip without markup: texts of the service stay texts. */
function tooltipElement([title = '', ...lines]: string[]): HTMLElement {
  const element = document.createElement('div')
  const head = document.createElement('strong')
  head.textContent = title
  element.append(head, ...lines.flatMap((line) => [document.createElement('br'), line]))
  return element
}

/** Draws a map of coloured regions, all of which stay in view. */
export function drawMap(element: HTMLElement, look: MapLook) {
  const map = createMap(element, {
    center: look.centre,
    zoom: look.zoom,
    // Allows levels between the whole ones: with those alone, the regions could fill only half of the frame. The tiles
    // have a least level of their own.
    zoomSnap: 0,
    minZoom: 0,
    zoomControl: false,
    attributionControl: false,
    scrollWheelZoom: false,
    doubleClickZoom: false,
    touchZoom: false,
    boxZoom: false,
    trackResize: false,
  })
  const [minNativeZoom, maxNativeZoom] = look.tileZoom
  if (look.tiles) tileLayer(look.tiles, { minNativeZoom, maxNativeZoom }).addTo(map)
  let regions: Regions | undefined

  const style = (region?: GeoJSON.Feature) => ({
    ...look.border,
    fillOpacity: 0.85,
    fillColor: region && look.colour(region),
  })

  return {
    /**
     * Fits the regions into the map and leaves `free` pixels empty at the right. A hidden map has no size to fit
     * anything into.
     */
    fit(free: number): void {
      if (!element.clientWidth) return
      map.invalidateSize({ animate: false })
      const bounds = regions?.getBounds()
      if (!bounds?.isValid()) return
      const { margin } = look
      map.fitBounds(bounds, {
        paddingTopLeft: [margin, margin],
        paddingBottomRight: [margin + free, margin],
        animate: false,
      })
    },
    show(shapes: GeoJSON.GeoJsonObject): void {
      regions = geoJSON(shapes, {
        style,
        onEachFeature(region, layer) {
          if (!(layer instanceof Path)) return
          layer.bindTooltip(() => tooltipElement(look.tooltip(region)), { sticky: true })
          layer.on({
            mouseover: () => layer.setStyle(POINTED_AT).bringToFront(),
            mouseout: () => regions?.resetStyle(layer),
          })
        },
      }).addTo(map)
    },
    recolour(): void {
      regions?.setStyle(style)
      regions?.eachLayer((layer) => layer.getTooltip()?.update())
    },
    remove: () => void map.remove(),
  }
}
