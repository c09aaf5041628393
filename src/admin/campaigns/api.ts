import { pathCall } from '@/app/pathCall'
import { ServiceFailure, failureBody } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { toDate } from '@/shared/formats/times'
import { readFirst } from '@/shared/forms/changes'
import type { PageAnswer } from '@/shared/loads/usePagedList'
import type { Campaign, CampaignForm } from '@/types/campaign'
import type { Data, LastPaged } from '@/types/remote/answers'

export const fetchTemplates = async () => recordsOf((await pathCall('GET /admin/campaigns/available-templates')).data)
export const fetchEligibleUsers = async (search: string) =>
  recordsOf((await pathCall('GET /admin/campaigns/eligible-users', { query: search ? { search } : {} })).data)

function pageIn<Row>({ data }: Data<LastPaged<Row>>, page: number, perPage: number): PageAnswer<Row> {
  const last_page = toNumber(data?.last_page, 1)
  return { data: data?.data, meta: { current_page: page, last_page, per_page: perPage } }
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

/**
 * Tells whether people have got the campaign already. A repeating campaign counts as not begun: it reaches them again
 * in any case.
 */
export async function hasBegun({ id, schedule_type, status }: Campaign): Promise<boolean> {
  if ((schedule_type ?? 'once') !== 'once') return false
  if (status === 'active' || status === 'completed') return true
  const { data } = await pathCall('GET /admin/campaigns/:id/logs', { at: { id }, query: { page: 1, per_page: 1 } })
  if (!data?.data) throw new Error('The answer holds no delivery log')
  return data.data.length > 0
}

/**
 * The time to send at, in UTC. An emptied field means no time, but a text that is no time must not pass for an emptied
 * field.
 */
function momentOf({ scheduled_at }: CampaignForm): string | null {
  if (!scheduled_at) return null
  const moment = toDate(scheduled_at)
  if (!moment) throw new Error(`"${scheduled_at}" is no time`)
  return moment.toISOString()
}

const CHANGED = 'The campaign has been sent or stopped meanwhile, so nothing was saved. Look at it, and save it again.'

/**
 * Saves a campaign. Without an id it becomes a new one. Nothing is saved if its status isn't the one that was `seen` any
 * more, as after a question that stood open while the campaign went out: saving would send it again.
 */
export async function saveCampaign(id: string | undefined, form: CampaignForm, seen?: Campaign | null) {
  const body = { ...form, scheduled_at: momentOf(form) }
  if (id !== undefined && seen) {
    const { status } = await readFirst(fetchCampaign(id))
    if (status !== seen.status) throw new ServiceFailure(CHANGED, { status: 409, body: { error: CHANGED } })
  }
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

/** Makes the text of a failure. For campaigns the service gives its reason as `error`. */
export const reasonOf = (fallback: string) => (error: unknown) => failureBody(error)?.error || fallback
