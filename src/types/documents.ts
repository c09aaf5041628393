/** A text in Markdown that the service stores for staff. */
export interface DocumentAnswer {
  content?: string
  updated_at?: string
}

/** One of the documents from which the service's agents take their instructions. */
export interface FileEntry {
  /** The document's name in requests. */
  file: string
  title: string | null
  filename: string | null
  /** In bytes. */
  size: number | null
  updated_at: string | null
}
