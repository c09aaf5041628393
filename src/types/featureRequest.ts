/** A request of the staff for a change to the platform. */
export interface FeatureRequest {
  id: number
  title: string
  raw_request_text: string
  /** The progress of the work on the request. */
  status?: string | null
  /** How far the code for the request has been taken over, such as "synced_to_local". */
  sync_status?: string | null
  admin?: { name?: string | null } | null
  attachment_data?: { original_name: string; url: string }[] | null
  /** The tasks that the request comes to. A duplicate repeats another task. */
  checklists?: { is_duplicate?: boolean }[] | null
  created_at: string
}
