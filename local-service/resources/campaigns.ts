import { Hono } from 'hono'
import type { CampaignForm } from '@/types/campaign'
import { callOf, type Call, type Env } from '../http/context'
import { notFound, Refusal } from '../http/refusal'
import { campaignLogs, everybody, statusOf, toCampaign, type CampaignRecord } from '../world/campaigns'
import { pageOf, selected } from './lists'
import { forStaff } from './staffOnly'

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

/** What a mail would look like. */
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

/** Messages to many, below `/admin/campaigns`. */
export const campaignRoutes = new Hono<Env>()
  .use(forStaff)
  .get('/available-templates', (context) => context.json({ data: TEMPLATES }))
  .get('/eligible-users', (context) => {
    const { world, args } = callOf(context)
    const people = selected(everybody(world), args, { searched: ({ name, email, id }) => [name, email, id] })
    return context.json({ data: people.slice(0, OFFERED).map(({ id, name, email }) => ({ id, name, email })) })
  })
  .post('/preview', (context) => context.json({ data: preview(callOf(context)) }))
  .get('/', (context) => {
    const { world, args } = callOf(context)
    const { data, meta } = pageOf(world.campaigns, args, 100)
    return context.json({ data: { data: data.map((one) => toCampaign(world, one)), last_page: meta.last_page } })
  })
  .post('/', (context) => {
    const call = callOf(context)
    const { world, user } = call
    const id = Math.max(0, ...world.campaigns.map((one) => one.id)) + 1
    world.campaigns.unshift({
      ...formIn(call),
      id,
      creatorId: user.id,
      createdAt: world.now(),
      pausedAt: null,
      rested: 0,
    })
    return context.json({ success: true })
  })
  .get('/:id', (context) => {
    const call = callOf(context)
    return context.json({ data: toCampaign(call.world, found(call, context.req.param('id'))) })
  })
  .put('/:id', (context) => {
    const call = callOf(context)
    Object.assign(found(call, context.req.param('id')), formIn(call), { pausedAt: null })
    return context.json({ success: true })
  })
  .delete('/:id', (context) => {
    const call = callOf(context)
    const { campaigns } = call.world
    campaigns.splice(campaigns.indexOf(found(call, context.req.param('id'))), 1)
    return context.json({ success: true })
  })
  .get('/:id/logs', (context) => {
    const call = callOf(context)
    const { data, meta } = pageOf(campaignLogs(call.world, found(call, context.req.param('id'))), call.args, 100)
    return context.json({ data: { data, last_page: meta.last_page } })
  })
  .post('/:id/pause', (context) => {
    const call = callOf(context)
    const campaign = found(call, context.req.param('id'))
    if (!['scheduled', 'active'].includes(statusOf(call.world, campaign))) throw refuse('This campaign does not run.')
    campaign.pausedAt = call.world.now()
    return context.json({ success: true })
  })
  .post('/:id/resume', (context) => {
    const { world, ...call } = callOf(context)
    const campaign = found({ world, ...call }, context.req.param('id'))
    if (campaign.pausedAt !== null) campaign.rested += world.now() - campaign.pausedAt
    campaign.pausedAt = null
    return context.json({ success: true })
  })
