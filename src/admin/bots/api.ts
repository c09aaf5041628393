import { answerData, remoteCall } from '@/app/remoteCall'
import type { ListQuery } from '@/shared/loads/useList'
import type { AdminBotFilters } from '@/types/remote/admin/bots'

export const PAGE_SIZES = [10, 25, 50]
export const ORDERS = ['id', 'name', 'totalPnL', 'winRate', 'totalTrades', 'openTrades'] as const

/** Fetches a page of bots, and the summary of all bots that pass the filters. */
export async function fetchBots({ filters, page, perPage, sorting }: ListQuery<AdminBotFilters>) {
  const search = filters.search?.trim()
  const wanted = { ...filters, search: search || undefined }
  const [list, summary] = await Promise.all([
    remoteCall('admin', 'adminBotsList', {
      ...wanted,
      page,
      per_page: perPage,
      sortBy: ORDERS.find((key) => key === sorting?.by),
      sortOrder: sorting?.descending ? 'desc' : 'asc',
    }),
    remoteCall('admin', 'adminBotsSummary', wanted),
  ])
  return { ...list, summary: answerData(summary) ?? {} }
}
