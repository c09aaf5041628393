import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { isUnset, type FieldValues } from '@/shared/fields'
import type { FeatureRequest } from '@/types/featureRequest'

const address = () => serviceAddress('/api/v1/admin/feature-requests')

export async function fetchRequests(): Promise<FeatureRequest[]> {
  return (await http.get<{ data?: FeatureRequest[] | null }>(address())).data.data ?? []
}

/** References that nobody has touched are left out; an emptied one is sent as that. */
export function fileRequest(form: FieldValues, images: readonly File[]) {
  const body = new FormData()
  const text = (name: string) => String(form[name] ?? '').trim()
  body.append('title', text('title'))
  body.append('raw_request_text', text('raw_request_text'))
  if (!isUnset(text('reference_page'))) body.append('reference_page', text('reference_page'))
  for (const name of ['reference_trade_id', 'reference_bot_id'])
    if (form[name] !== undefined) body.append(name, text(name))
  for (const image of images) body.append('attachments[]', image)
  return http.post<unknown>(address(), body).then(({ data }) => data)
}
