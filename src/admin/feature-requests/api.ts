import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import { isUnset, type FieldValues } from '@/shared/forms/fields'

export const fetchRequests = async () => recordsOf((await pathCall('GET /admin/feature-requests')).data)

/** Files a request. References that nobody has touched are left out; an emptied one is sent as an empty text. */
export function fileRequest(form: FieldValues, images: readonly File[]) {
  const body = new FormData()
  const text = (name: string) => String(form[name] ?? '').trim()
  body.append('title', text('title'))
  body.append('raw_request_text', text('raw_request_text'))
  if (!isUnset(text('reference_page'))) body.append('reference_page', text('reference_page'))
  for (const name of ['reference_trade_id', 'reference_bot_id'])
    if (form[name] !== undefined) body.append(name, text(name))
  for (const image of images) body.append('attachments[]', image)
  return pathCall('POST /admin/feature-requests', { body })
}
