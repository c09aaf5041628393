import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { failureBody } from '@/shared/failures'
import { toNumber } from '@/shared/formatters'
import type { PageAnswer } from '@/shared/usePagedList'
import type { Campaign, CampaignForm, CampaignLog, CampaignTemplate, EligibleUser } from '@/types/campaign'

const addressOf = (path = '') => serviceAddress(`/api/v1/admin/campaigns${path}`)

async function get<Answer>(path: string, params = {}): Promise<Answer | null | undefined> {
  return (await http.get<{ data?: Answer | null }>(addressOf(path), { params })).data.data
}

/** Anything but a list gives no choices. */
const listIn = <Item>(data: unknown) => (Array.isArray(data) ? (data as Item[]) : [])
export const fetchTemplates = async () => listIn<CampaignTemplate>(await get('/available-templates'))
export const fetchEligibleUsers = async (search: string) =>
  listIn<EligibleUser>(await get('/eligible-users', search ? { search } : {}))

interface Page<Row> {
  data?: Row[] | null
  last_page?: number
}
async function fetchPage<Row>(path: string, page: number, per_page: number): Promise<PageAnswer<Row>> {
  const answer = (await get<Page<Row>>(path, { page, per_page })) ?? {}
  const last_page = toNumber(answer.last_page, 1)
  return { data: answer.data ?? [], meta: { current_page: page, last_page, per_page } }
}
export const fetchCampaigns = (page: number, perPage: number) => fetchPage<Campaign>('', page, perPage)
export const fetchLogs = (id: string, page: number, perPage: number) =>
  fetchPage<CampaignLog>(`/${id}/logs`, page, perPage)

export async function fetchCampaign(id: string): Promise<Campaign> {
  const campaign = await get<Campaign>(`/${id}`)
  if (!campaign) throw new Error('The answer holds no campaign')
  return campaign
}

/** Without an id it is a new one. */
export async function saveCampaign(id: string | undefined, form: CampaignForm): Promise<unknown> {
  const [method, url] = id === undefined ? ['post', addressOf()] : ['put', addressOf(`/${id}`)]
  // An emptied time is none.
  return (await http.request<unknown>({ method, url, data: { ...form, scheduled_at: form.scheduled_at || null } })).data
}

interface Preview {
  html?: string
  subject?: string
}

export async function previewCampaign({ content_type, blade_view, subject, content }: CampaignForm) {
  const body = { content_type, blade_view, subject, content }
  const { data } = (await http.post<{ data?: Preview | null }>(addressOf('/preview'), body)).data
  return { html: data?.html ?? '', subject: data?.subject ?? '' }
}

export const turnCampaign = async (id: number | string, way: 'pause' | 'resume') =>
  (await http.post<unknown>(addressOf(`/${id}/${way}`), {})).data

export const deleteCampaign = async (id: number | string) => (await http.delete<unknown>(addressOf(`/${id}`))).data

/** The service gives its reason as `error` here. */
export const reasonOf = (fallback: string) => (error: unknown) => failureBody(error)?.error || fallback
