/** A text that the service keeps for staff, in Markdown. */
export interface DocumentAnswer {
  content?: string
  updated_at?: string
}

/** One of the documents that the service's agents work by. */
export interface FileEntry {
  /** Names the document in requests. */
  file: string
  title: string | null
  filename: string | null
  /** In bytes. */
  size: number | null
  updated_at: string | null
}
