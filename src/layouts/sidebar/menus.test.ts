import { createPinia, setActivePinia } from 'pinia'
import { createMemoryHistory } from 'vue-router'
import { beforeEach, describe, expect, it } from 'vitest'
import { createAppRouter } from '@/app/router/router'
import { addStaffRoutes } from '@/app/router/staffRoutes'
import { adminMenu } from './adminMenu'
import { holdsPage, isActive } from './menuEntry'
import { findEntries } from './search'
import { fixedGroups, tradingGroup } from './userMenu'

const go = (path: string) => path
const fullAccount = { snapshot: { isEnterpriseAllotted: true }, canTradeLive: true }
const userMenu = () => [tradingGroup(fullAccount, go), ...Object.values(fixedGroups(go))]
const quickActions = (id: number | string) =>
  adminMenu(id, go)
    .at(-1)
    ?.links.map(({ title }) => title)

describe('the menus', () => {
  beforeEach(() => setActivePinia(createPinia()))

  it('lead to routes that exist', async () => {
    const router = createAppRouter(createMemoryHistory())
    await addStaffRoutes(router)
    const paths = [...userMenu(), ...adminMenu(2, go)].flatMap(({ links }) => links.map(({ link = '#' }) => link))
    const missing = paths.filter(
      (path) => path !== '#' && router.resolve(path).matched.at(-1)?.path.includes('catchAll'),
    )
    expect(missing).toEqual([])
    expect(paths.length).toBeGreaterThan(90)
  })

  it('offer the commands to one account alone', () => {
    expect(quickActions('2')).toEqual(['Maintenance Mode', 'Commands'])
    for (const id of [3, '', '12']) expect(quickActions(id)).toEqual(['Maintenance Mode'])
  })

  it.each([
    [undefined, false, undefined],
    [{ isMarketOpen: false, totalOpenTrades: 0 }, true, undefined],
    [{ isMarketOpen: false, totalOpenTrades: 2 }, false, '2'],
    [{ isMarketOpen: true }, false, undefined],
  ])('close the open trades only after hours without any: %o', (snapshot, disabled, badge) => {
    const entry = tradingGroup({ snapshot, canTradeLive: false }, go).links.find(({ title }) => title === 'Open Trades')
    expect(entry).toMatchObject({ disabled })
    expect(entry?.badge).toBe(badge)
  })

  it('find entries by title or section, in any case and with blanks around', () => {
    const sections = userMenu().map(({ title, links }) => ({ name: title, links }))
    const staff = adminMenu(3, go).map(({ title, links }) => ({ name: `Admin ${title}`, links }))
    expect(findEntries([...sections, ...staff], ' DAILY ')).toMatchObject([
      { title: 'Daily P&L', caption: 'Reports', tag: undefined },
      { title: 'Daily P&L', caption: 'Admin Reports', tag: 'Admin' },
    ])
    expect(findEntries(sections, 'admin')).toEqual([])
    expect(findEntries(staff, 'admin')).toHaveLength(staff.flatMap(({ links }) => links).length)
  })
})

describe('an entry', () => {
  const trades = { link: '/trades', activeExcludePrefixes: ['/trades/open'] }
  it.each([
    [{ link: '/dashboard' }, '/', true],
    [{ link: '/dashboard' }, '/dashboard/live', false],
    [{ link: '/admin' }, '/admin/users', false],
    [{ link: '/bots' }, '/bots/12', true],
    [{ link: '/bots' }, '/botsmith', false],
    [trades, '/trades/12', true],
    [trades, '/trades/open', false],
    [trades, '/trades/open/1', false],
    [{ link: '#' }, '/', false],
    [{}, '/', false],
  ])('%o on %s is the current one: %s', (entry, path, expected) => {
    expect(isActive({ title: '', ...entry }, path)).toBe(expected)
  })

  it('opens its group', () => {
    const group = (link: string) => ({ title: '', icon: '', links: [{ title: '', link }] })
    expect(holdsPage(group('/admin'), '/admin/users')).toBe(false)
    expect(holdsPage(group('/reports'), '/reports/daily-pnl')).toBe(true)
    expect(holdsPage(group('#'), '/')).toBe(false)
  })
})
