import { computed } from 'vue'
import { useRouter } from 'vue-router'
import { buildSettings } from '@/shared/buildSettings'
import { openExternal } from '@/shared/outside/links'
import { isNativeApp } from '@/shared/page/nativeApp'
import { useAuthStore } from '@/stores/authStore'
import { usePlanStore } from '@/stores/planStore'
import { adminMenu } from './adminMenu'
import type { MenuEntry } from './menuEntry'
import type { MenuSection } from './search'
import { fixedGroups, tradingGroup } from './userMenu'

/**
 * Returns both menus, as the user's role, plan and account allow, and the order in which the search lists their
 * entries.
 */
export function useMenus() {
  const router = useRouter()
  const auth = useAuthStore()
  const plan = usePlanStore()
  const go = (path: string) => router.push(path)
  const page = (title: string, link: string, icon: string): MenuEntry => ({ title, link, icon, action: () => go(link) })

  const dashboard = page('Dashboard', '/dashboard', 'dashboard')
  const planEntry = computed<MenuEntry>(() => ({
    ...page('Plan & Upgrade', '/account/plan-upgrade', 'workspace_premium'),
    badge: plan.planName ?? '',
    badgeColor: 'primary',
  }))
  const topEntries = computed(() => [
    dashboard,
    ...(auth.isAdmin ? [page('Dashboard v2', '/dashboard/v2', 'science')] : []),
    planEntry.value,
  ])

  const trading = computed(() => tradingGroup({ snapshot: auth.AccountSnapshot, canTradeLive: plan.canToggleLive }, go))
  const { investment, reports, account, system } = fixedGroups(go)
  const userGroups = computed(() => [trading.value, investment, reports, account, system])
  const adminGroups = computed(() => adminMenu(auth.user.id, go))

  const downloadApp = {
    title: 'Download App',
    icon: 'download',
    action: () => openExternal(buildSettings.appDownloadUrl),
  }
  const helpLinks: MenuEntry[] = [
    page('FAQ', '/faq', 'help'),
    page('Documentation', '/documentation', 'menu_book'),
    ...(isNativeApp() ? [] : [downloadApp]),
  ]

  const sections = computed<MenuSection[]>(() => [
    { name: 'Dashboard', links: [dashboard] },
    { name: 'Trading', links: trading.value.links },
    { name: 'Reports', links: reports.links },
    { name: 'Investment', links: investment.links },
    { name: 'Plan', links: [planEntry.value] },
    { name: 'Account', links: account.links },
    { name: 'System', links: system.links },
    ...(auth.isAdmin ? adminGroups.value.map(({ title, links }) => ({ name: `Admin ${title}`, links })) : []),
    { name: 'Help', links: helpLinks },
  ])

  return { topEntries, userGroups, adminGroups, helpLinks, sections }
}
