import { pathCall } from '@/app/pathCall'
import { failureBody } from '@/shared/failures'
import { toNumber } from '@/shared/formatters'
import type { PageAnswer } from '@/shared/usePagedList'
import type { Campaign, CampaignForm } from '@/types/campaign'
import type { Data, LastPaged } from '@/types/remote/answers'

/** Anything but a list gives no choices. */
const listIn = <Item>(data: Item[] | null | undefined) => (Array.isArray(data) ? data : [])
export const fetchTemplates = async () => listIn((await pathCall('GET /admin/campaigns/available-templates')).data)
export const fetchEligibleUsers = async (search: string) =>
  listIn((await pathCall('GET /admin/campaigns/eligible-users', { query: search ? { search } : {} })).data)

function pageIn<Row>({ data }: Data<LastPaged<Row>>, page: number, perPage: number): PageAnswer<Row> {
  const last_page = toNumber(data?.last_page, 1)
  return { data: data?.data ?? [], meta: { current_page: page, last_page, per_page: perPage } }
}
export async function fetchCampaigns(page: number, perPage: number) {
  const answer = await pathCall('GET /admin/campaigns', { query: { page, per_page: perPage } })
  return pageIn(answer, page, perPage)
}
export async function fetchLogs(id: string, page: number, perPage: number) {
  const answer = await pathCall('GET /admin/campaigns/:id/logs', { at: { id }, query: { page, per_page: perPage } })
  return pageIn(answer, page, perPage)
}

export async function fetchCampaign(id: string): Promise<Campaign> {
  const { data } = await pathCall('GET /admin/campaigns/:id', { at: { id } })
  if (!data) throw new Error('The answer holds no campaign')
  return data
}

/** Whether people have got it already. One that repeats reaches them again in any case. */
export async function hasBegun({ id, schedule_type, status }: Campaign): Promise<boolean> {
  if ((schedule_type ?? 'once') !== 'once') return false
  if (status === 'active' || status === 'completed') return true
  const { data } = await pathCall('GET /admin/campaigns/:id/logs', { at: { id }, query: { page: 1, per_page: 1 } })
  if (!data?.data) throw new Error('The answer holds no delivery log')
  return data.data.length > 0
}

/** Without an id it is a new one. */
export function saveCampaign(id: string | undefined, form: CampaignForm) {
  // An emptied time is none.
  const body = { ...form, scheduled_at: form.scheduled_at || null }
  return id === undefined
    ? pathCall('POST /admin/campaigns', { body })
    : pathCall('PUT /admin/campaigns/:id', { at: { id }, body })
}

export async function previewCampaign({ content_type, blade_view, subject, content }: CampaignForm) {
  const body = { content_type, blade_view, subject, content }
  const { data } = await pathCall('POST /admin/campaigns/preview', { body })
  return { html: data?.html ?? '', subject: data?.subject ?? '' }
}

export const turnCampaign = (id: number | string, way: 'pause' | 'resume') =>
  pathCall(`POST /admin/campaigns/:id/${way}`, { at: { id } })

export const deleteCampaign = (id: number | string) => pathCall('DELETE /admin/campaigns/:id', { at: { id } })

/** The service gives its reason as `error` here. */
export const reasonOf = (fallback: string) => (error: unknown) => failureBody(error)?.error || fallback
