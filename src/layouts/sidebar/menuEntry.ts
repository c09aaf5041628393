export interface MenuEntry {
  title: string
  caption?: string
  /** The page's path, by which the entry is recognised as the current one. "#" leads nowhere. */
  link?: string
  icon?: string
  action?: () => unknown
  badge?: string
  badgeColor?: string
  disabled?: boolean
  disabledTooltip?: string
  /** Paths below `link` that have an entry of their own. */
  activeExcludePrefixes?: string[]
  tag?: string
}

export interface MenuGroup {
  title: string
  icon: string
  defaultExpanded?: boolean
  tag?: string
  links: MenuEntry[]
}

const isAtOrBelow = (path: string, target: string) => path === target || path.startsWith(`${target}/`)

export function isActive({ link = '#', activeExcludePrefixes = [] }: MenuEntry, path: string): boolean {
  if (!link || link === '#') return false
  if (link === '/dashboard') return path === link || path === '/'
  if (link === '/admin' || path === link) return path === link
  return isAtOrBelow(path, link) && !activeExcludePrefixes.some((prefix) => isAtOrBelow(path, prefix))
}

/** Tells whether a group opens for the page at a path. This is coarser than `isActive`. */
export function holdsPage({ links }: MenuGroup, path: string): boolean {
  return links.some(({ link = '#' }) => {
    if (!link || link === '#') return false
    if (link === '/dashboard' || link === '/admin') return path === link
    return path.startsWith(link)
  })
}
