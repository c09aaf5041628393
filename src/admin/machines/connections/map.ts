import type { PeerConnection } from '@/types/machineConnection'

/** The map's widths. Phones get a narrower map, so that all of it is in view. */
export const WIDTHS = { wide: 600, phone: 360 }
export const HEIGHT = 300
export const HUB = { y: HEIGHT / 2, radius: 32 }
export const NODE = { width: 96, height: 32 }
const MARGIN = 80

interface MapNode {
  connection: PeerConnection
  label: string
  /** The machine's key, cut to the room in its box. */
  name: string
  x: number
  y: number
}

const shortKey = (key?: string | null) => (key && key.length > 12 ? `${key.slice(0, 10)}…` : key || '—')

/** Places markets in a column at the left and traders at the right, each column centred on the hub's height. */
export function mapNodes(connections: readonly PeerConnection[], width: number = WIDTHS.wide): MapNode[] {
  const columns = [
    { type: 'market', label: 'Market', x: MARGIN },
    { type: 'trader', label: 'Trader', x: width - MARGIN },
  ]
  return columns.flatMap(({ type, label, x }) => {
    const own = connections.filter((connection) => connection.type === type)
    const spacing = Math.min(60, (HEIGHT - MARGIN) / Math.max(1, own.length))
    const top = (HEIGHT - (own.length - 1) * spacing) / 2
    return own.map((connection, place) => ({
      connection,
      label,
      x,
      y: top + place * spacing,
      name: shortKey(connection.machine_key),
    }))
  })
}

const GREY = 'var(--ink-3)'
const DISCONNECTED = { color: GREY, dash: '4 4', opacity: 0.3 }
const LINKS: Partial<Record<string, typeof DISCONNECTED>> = {
  connected: { color: '#4caf50', dash: '', opacity: 0.6 },
  reconnecting: { color: '#ff9800', dash: '6 3', opacity: 0.5 },
}

/** How the line to a machine is drawn. The machine's box has the same colour. */
export const linkStyle = (status = '') => LINKS[status] ?? DISCONNECTED

export const LEGEND = ['Connected', 'Disconnected', 'Reconnecting'].map((label) => ({
  label,
  color: linkStyle(label.toLowerCase()).color,
}))
