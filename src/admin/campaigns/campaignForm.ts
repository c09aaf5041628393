import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { toDate } from '@/shared/formats/times'
import { changedIn } from '@/shared/forms/changes'
import { isUnset, type Field } from '@/shared/forms/fields'
import type { Question } from '@/shared/steps/confirmAction'
import { SENDING } from '@/shared/steps/unanswered'
import type { Campaign, CampaignForm } from '@/types/campaign'
import {
  AUDIENCE_CHOICES,
  audienceText,
  CHANNELS,
  CONTENT_TYPES,
  questions,
  SCHEDULE_CHOICES,
  scheduleText,
  UNITS,
} from './texts'

export const emptyCampaign = (): CampaignForm => ({
  name: '',
  subject: '',
  content_type: 'blade_view',
  blade_view: null,
  content: '',
  channel: 'email',
  target_type: 'all_valid_users',
  user_ids: [],
  schedule_type: 'once',
  scheduled_at: null,
  schedule_cron: null,
  interval_value: null,
  interval_unit: 'days',
  status: 'scheduled',
})

export function formOf(campaign: Campaign): CampaignForm {
  const known = Object.entries(campaign).filter(([name, value]) => name in emptyCampaign() && value !== null)
  return {
    ...emptyCampaign(),
    ...Object.fromEntries(known),
    user_ids: recordsOf(campaign.users).map(({ id }) => id),
  }
}

/** Tells whether the campaign would go out at once if it were scheduled now. */
const isDue = ({ schedule_type, scheduled_at }: CampaignForm) =>
  schedule_type === 'once' && (toDate(scheduled_at)?.getTime() ?? Infinity) <= Date.now()

export interface Standing {
  /** Whether people have got the campaign already. */
  hasBegun?: boolean
  /** Whether the campaign was sent without an answer. */
  isTried?: boolean
  /** The status with which somebody has stopped the campaign. */
  stopped?: string
  /** The form as the user saw it when pressing the button. */
  shown?: CampaignForm
}

const scheduleOf = ({ schedule_type, scheduled_at, schedule_cron, interval_value, interval_unit }: CampaignForm) => ({
  schedule_type,
  scheduled_at,
  schedule_cron,
  interval_value,
  interval_unit,
})
/** The chosen users are sorted, since the service may name them in any order. */
const audienceOf = ({ target_type, user_ids }: CampaignForm) => ({ target_type, user_ids: [...user_ids].sort() })
const differ = (one: object, other: object) => Object.keys(changedIn(one, other)).length > 0

/**
 * Makes the question before a campaign reaches people who may not be meant to get it: again, at once, or after somebody
 * has stopped or redirected it. Empty when there is nothing to ask.
 */
export function scheduleQuestion(form: CampaignForm, standing: Standing = {}): Question | '' {
  const { hasBegun, isTried, stopped, shown = form } = standing
  const { target_type, user_ids } = form
  const people = target_type === 'specific_users' ? `${user_ids.length} selected user(s)` : audienceText(target_type)
  const isRetimed = differ(scheduleOf(form), scheduleOf(shown))
  const isReaddressed = differ(audienceOf(form), audienceOf(shown))
  const facts = [
    stopped && `It is "${stopped}" by now, and saving sets it going again.`,
    isRetimed && `Somebody else has changed when it goes out: ${scheduleText(form)}.`,
    isReaddressed && 'Somebody else has changed who gets it.',
    isDue(form) && 'Its time has passed, so it goes out at once.',
    (isReaddressed || isDue(form)) && `Who gets it: ${people}.`,
  ].filter(Boolean)
  if (!hasBegun && !isTried && !facts.length) return ''
  const question = questionWithoutFacts(form, standing)
  return { ...question, message: [question.message, ...facts].join('\n\n') }
}

function questionWithoutFacts(form: CampaignForm, { hasBegun, isTried, stopped }: Standing) {
  const { name } = form
  if (hasBegun) return questions.again(name)
  if (isTried) return SENDING.again
  return isDue(form) ? questions.now(name) : questions.schedule(name, Boolean(stopped))
}

/**
 * The status with which somebody has stopped a campaign that saving would set going again. A draft that was opened as a
 * draft doesn't count: it waits to be scheduled.
 */
export function stoppedAs(status: string | null | undefined, opened: string | null | undefined): string | undefined {
  const isStopped = status === 'paused' || (status !== opened && (status === 'draft' || status === 'cancelled'))
  return isStopped ? status : undefined
}

/**
 * Takes a form that was laid over the present record, and keeps its schedule and its audience whole. Half of one's own
 * schedule and half of a colleague's would make one that neither has chosen. So a part that was touched is taken as it
 * was written.
 */
export function keptWhole(laid: CampaignForm, written: CampaignForm, present: CampaignForm): CampaignForm {
  const isTouched = (part: (form: CampaignForm) => object) => differ(part(laid), part(present))
  const schedule = isTouched(scheduleOf) ? scheduleOf(written) : {}
  const isForOthers = written.target_type !== present.target_type
  const audience = isForOthers && isTouched(audienceOf) ? audienceOf(written) : {}
  return { ...laid, ...schedule, ...audience }
}

/**
 * Makes a change with all that follows from it: another audience has no chosen users, another schedule no times of the
 * one before.
 */
export function changed(form: CampaignForm, change: Partial<CampaignForm>): CampaignForm {
  const next = { ...form, ...change }
  if (next.target_type !== form.target_type && next.target_type !== 'specific_users') next.user_ids = []
  if (next.schedule_type === form.schedule_type) return next
  const { schedule_type: type } = next
  return {
    ...next,
    scheduled_at: type === 'once' ? next.scheduled_at : null,
    schedule_cron: type === 'custom' ? next.schedule_cron : null,
    interval_value: type === 'interval' ? next.interval_value : null,
    interval_unit: type === 'interval' ? next.interval_unit : 'days',
  }
}

const required = (text: string) => [
  (value: unknown) => !isUnset(typeof value === 'string' ? value.trim() : value) || text,
]

export const detailFields = ({ channel }: CampaignForm): Field[] => [
  { name: 'name', label: 'Campaign Name', max: 255, counter: true, rules: required('Name is required') },
  {
    name: 'subject',
    label: 'Email Subject Line',
    max: 255,
    counter: true,
    hint: 'Used as email subject and telegram bold header',
    disable: channel === 'telegram',
  },
]

export const contentType: Field = {
  name: 'content_type',
  label: 'Content Type',
  options: CONTENT_TYPES,
  rules: required('Content type is required'),
}
export const usesTemplate = ({ content_type }: CampaignForm) => content_type === 'blade_view'
export const bodyField = ({ content_type }: CampaignForm): Field => ({
  name: 'content',
  label: 'Content',
  kind: 'textarea',
  hint:
    content_type === 'mailable'
      ? 'JSON: mailable class name plus its data object'
      : 'Optional. Used as body text when no template is selected.',
})

export const deliveryFields: Field[] = [
  { name: 'channel', label: 'Channel', options: CHANNELS, rules: required('Channel is required') },
  {
    name: 'target_type',
    label: 'Target Audience',
    options: AUDIENCE_CHOICES,
    rules: required('Target is required'),
  },
]

const isInterval = ({ schedule_type }: Record<string, unknown>) => schedule_type === 'interval'

export const scheduleFields = ({ schedule_type }: CampaignForm): Field[] => [
  {
    name: 'schedule_type',
    label: 'Schedule Type',
    options: SCHEDULE_CHOICES,
    hint: schedule_type === 'once' ? undefined : 'Each run may reach the same people again',
    rules: required('Schedule type is required'),
  },
  {
    name: 'schedule_cron',
    label: 'Cron Expression',
    placeholder: '* * * * *',
    rules: required('Cron expression is required'),
    when: ({ schedule_type }) => schedule_type === 'custom',
  },
  {
    name: 'interval_value',
    label: 'Every',
    kind: 'number',
    min: 1,
    rules: [(value: unknown) => toNumber(value) > 0 || 'Value is required'],
    when: isInterval,
  },
  { name: 'interval_unit', label: 'Unit', options: UNITS, rules: required('Unit is required'), when: isInterval },
]
