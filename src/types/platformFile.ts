/** A file that staff have stored on the service. */
export interface PlatformFile {
  id: number | string
  /** The file's name when it was uploaded. */
  original_filename: string
  mime_type?: string | null
  /** In bytes. */
  file_size: number
  size_for_humans: string
  uploader?: { name?: string | null } | null
  created_at: string
}
