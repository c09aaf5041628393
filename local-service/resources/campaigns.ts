import type { CampaignForm } from '@/types/campaign'
import type { CampaignPaths } from '@/types/remote/paths/campaigns'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound, Refusal } from '../http/refusal'
import { campaignLogs, everybody, statusOf, toCampaign, writeCampaign, type CampaignRecord } from '../world/campaigns'
import { pageOf, selected } from './lists'

const TEMPLATES = [
  { value: 'emails.campaigns.news', label: 'News', description: 'A heading, the text and a button' },
  { value: 'emails.campaigns.offer', label: 'Offer', description: 'With a price and a date until which it holds' },
]
const OFFERED = 20

const refuse = (error: string) => new Refusal(422, { error })

function found({ world }: Call, id: string): CampaignRecord {
  const campaign = world.campaigns.find((one) => String(one.id) === id)
  if (!campaign) throw notFound('Campaign')
  return campaign
}

function formIn({ args }: Call): CampaignForm {
  const form = args.fields as unknown as CampaignForm
  if (!String(form.name ?? '').trim()) throw refuse('A campaign needs a name.')
  if (form.status !== 'draft' && form.schedule_type === 'once' && !form.scheduled_at)
    throw refuse('Say when the campaign goes out.')
  return form
}

/** Shows how a campaign's mail would look. */
function preview({ args }: Call) {
  const subject = args.text('subject') ?? ''
  const content = args.text('content') ?? ''
  const template = TEMPLATES.find(({ value }) => value === args.text('blade_view'))
  const body =
    args.text('content_type') === 'raw_html'
      ? content
      : `<p>${(template ? `${template.label}: ${template.description}.` : content).replaceAll('<', '&lt;')}</p>`
  const style = 'font-family:sans-serif;max-width:560px;margin:24px auto;padding:24px;border:1px solid #ddd'
  return { subject, html: `<div style="${style}"><h1 style="color:#2f54eb">Orvix Bot</h1>${body}</div>` }
}

/** Campaigns, which send a message to many users. */
export const campaignPaths: ServesPaths<keyof CampaignPaths> = {
  'GET /admin/campaigns/available-templates': () => ({ data: TEMPLATES }),
  'GET /admin/campaigns/eligible-users': ({ world, args }) => {
    const people = selected(everybody(world), args, { searched: ({ name, email, id }) => [name, email, id] })
    return { data: people.slice(0, OFFERED).map(({ id, name, email }) => ({ id, name, email })) }
  },
  'POST /admin/campaigns/preview': (call) => ({ data: preview(call) }),
  'GET /admin/campaigns': ({ world, args }) => {
    const { data, meta } = pageOf(world.campaigns, args, 100)
    return { data: { data: data.map((one) => toCampaign(world, one)), last_page: meta.last_page } }
  },
  'POST /admin/campaigns': (call) => {
    const { world, user } = call
    const id = Math.max(0, ...world.campaigns.map((one) => one.id)) + 1
    world.campaigns.unshift({
      ...formIn(call),
      id,
      creatorId: user.id,
      savedAt: world.now(),
      pausedAt: null,
      rested: 0,
      delivered: [],
    })
    return { success: true }
  },
  'GET /admin/campaigns/:id': (call) => ({ data: toCampaign(call.world, found(call, call.at.id)) }),
  'PUT /admin/campaigns/:id': (call) => {
    writeCampaign(call.world, found(call, call.at.id), formIn(call))
    return { success: true }
  },
  'DELETE /admin/campaigns/:id': (call) => {
    const { campaigns } = call.world
    campaigns.splice(campaigns.indexOf(found(call, call.at.id)), 1)
    return { success: true }
  },
  'GET /admin/campaigns/:id/logs': (call) => {
    const { data, meta } = pageOf(campaignLogs(call.world, found(call, call.at.id)), call.args, 100)
    return { data: { data, last_page: meta.last_page } }
  },
  'POST /admin/campaigns/:id/pause': (call) => {
    const campaign = found(call, call.at.id)
    if (!['scheduled', 'active'].includes(statusOf(call.world, campaign))) throw refuse('This campaign does not run.')
    campaign.pausedAt = call.world.now()
    return { success: true }
  },
  'POST /admin/campaigns/:id/resume': (call) => {
    const campaign = found(call, call.at.id)
    if (campaign.pausedAt !== null) campaign.rested += call.world.now() - campaign.pausedAt
    campaign.pausedAt = null
    return { success: true }
  },
}
