export type FrameTab = 'dashboard' | 'bots' | 'trades' | 'reports' | 'settings'

const TAB_OF_PREFIX: [string, FrameTab][] = [
  ['/bots', 'bots'],
  ['/trades', 'trades'],
  ['/reports', 'reports'],
  ['/profile', 'settings'],
  ['/account', 'settings'],
]

export const PATH_OF_TAB: Record<FrameTab, string> = {
  dashboard: '/dashboard',
  bots: '/bots',
  trades: '/trades',
  reports: '/reports',
  settings: '/profile',
}

/** Returns the bottom bar's entry for a path. */
export const tabOf = (path: string): FrameTab =>
  TAB_OF_PREFIX.find(([prefix]) => path.startsWith(prefix))?.[1] ?? 'dashboard'
