export interface MenuEntry {
  title: string
  caption?: string
  /** Decides whether the entry is the current page; "#" leads nowhere. */
  link?: string
  icon?: string
  action?: () => unknown
  badge?: string
  badgeColor?: string
  disabled?: boolean
  disabledTooltip?: string
  /** Pages below the target that have an entry of their own. */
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

/** Coarser than `isActive`: it only decides which groups open. */
export function holdsPage({ links }: MenuGroup, path: string): boolean {
  return links.some(({ link = '#' }) => {
    if (!link || link === '#') return false
    if (link === '/dashboard' || link === '/admin') return path === link
    return path.startsWith(link)
  })
}
