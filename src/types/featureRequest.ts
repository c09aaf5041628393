/** A wish for the platform that staff has filed. */
export interface FeatureRequest {
  id: number
  title: string
  raw_request_text: string
  /** How far the work is. */
  status?: string | null
  /** How far the code is. */
  sync_status?: string | null
  admin?: { name?: string | null } | null
  attachment_data?: { original_name: string; url: string }[] | null
  /** What there is to do; a duplicate repeats another. */
  checklists?: { is_duplicate?: boolean }[] | null
  created_at: string
}
