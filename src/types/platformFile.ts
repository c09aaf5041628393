/** A file that staff keep on the service. */
export interface PlatformFile {
  id: number | string
  /** The name it had when it was uploaded. */
  original_filename: string
  mime_type?: string | null
  /** In bytes. */
  file_size: number
  size_for_humans: string
  uploader?: { name?: string | null } | null
  created_at: string
}
